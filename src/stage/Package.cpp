/*
 * Enters a package's definitions in the shared class space, with its own address as their owner,
 * and has them forgotten when it is destroyed.
 */
#include "stage/Package.h"

Package::Package(PackageContent content, ClassSpace& classes)
    : classes(classes)
    , rootClass(std::move(content.root)) {
    for (auto& [name, definition] : content.definitions)
        classes.define(std::move(name), std::move(definition), this);
}

Package::~Package() {
    classes.forget(this);
}

std::shared_ptr<Clip> Package::root() {
    if (!rootClip && !rootClass.empty()) rootClip = classes.makeClip(rootClass);
    return rootClip;
}
