/** Prints the path of every built-in name of an engine. A name for which `print` answers false is taken away. */
{
  // What every function has.
  const common = ['name', 'length', 'constructor', 'caller', 'arguments'];
  const iterator = Object.getPrototypeOf([].values());
  // No global name leads to these.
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
