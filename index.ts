// First of all: it brings the loader of further bundles.
import 'expo';
import { start } from '@/app/start';
import { installRandomness } from '@/platform/randomness';

installRandomness();
start();
