import { registerRootComponent } from 'expo';
import { App } from '@/app/App';
import { installRandomness } from '@/platform/randomness';

installRandomness();
registerRootComponent(App);
