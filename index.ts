import 'expo';
import { start } from '@/app/start';
import { installRandomness } from '@/platform/randomness';

installRandomness();
start();
