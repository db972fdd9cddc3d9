import { useState } from 'react';

/**
 * Returns the value that `create` returned when the component first rendered, such as an animated value or the logic of
 * a screen. `create` sees the properties of that first render only, so pass values that can change to the functions that
 * need them. The linter knows that the result never changes, so it needn't be listed as a dependency of an effect.
 */
export function useConstant<Value>(create: () => Value): Value {
  const [value] = useState(create);
  return value;
}
