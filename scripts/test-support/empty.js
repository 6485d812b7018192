// Exports an object without members of its own, so named imports from it are undefined.
module.exports = {};
