// Must be the first import: `expo` installs the loader for code that `import()` loads later.
import 'expo';
import { start } from '@/app/start';
import { installRandomness } from '@/platform/randomness';

installRandomness();
start();
