/**
 * Prints the path of every built-in name of a JavaScript engine, such as "Array.prototype.map". Deletes each name for
 * which `print` returns false.
 */
{
  // Skips these names, because every function has them.
  const common = ['name', 'length', 'constructor', 'caller', 'arguments'];
  const iterator = Object.getPrototypeOf([].values());
  // Built-in objects that can't be reached from a global name.
  const hidden = {
    TypedArray: Object.getPrototypeOf(Uint8Array),
    ArrayIterator: { prototype: iterator },
    Iterator: { prototype: Object.getPrototypeOf(iterator) },
  };
  const seen = new Set();
  const walk = (owner, path) => {
    if (seen.has(owner)) return;
    seen.add(owner);
    for (const key of Object.getOwnPropertyNames(owner)) {
      if (common.includes(key)) continue;
      if (print(path + key) === false) Reflect.deleteProperty(owner, key);
      const { value } = Object.getOwnPropertyDescriptor(owner, key) ?? {};
      if (value && (typeof value === 'object' || typeof value === 'function')) walk(value, `${path + key}.`);
    }
  };
  walk(globalThis, '');
  for (const [name, value] of Object.entries(hidden)) walk(value, `${name}.`);
}
