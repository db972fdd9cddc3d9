import { registerRootComponent } from 'expo';
import { Start } from '@/app/start';
import { installRandomness } from '@/platform/randomness';

installRandomness();
registerRootComponent(Start);
