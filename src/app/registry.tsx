/** Every screen of the app, under its name. */

import { SafeAreaView } from '@ui/kit';
import type { ComponentType } from 'react';
import { registerComponent } from '@/platform/navigation/navigation';
import { scenes } from '@/scenes/scenes';
import { LoadingScreen } from './LoadingScreen';
import { NotHereYet } from './NotHereYet';
import { StatusMessage } from './StatusMessage';

/** Within the part of the display that nothing covers, under the maker's message when there is one. */
function registerScreen<Props extends object>(name: string, Screen: ComponentType<Props>) {
  registerComponent(name, (props: Props) => (
    <SafeAreaView>
      <StatusMessage />
      <Screen {...props} />
    </SafeAreaView>
  ));
}

/** For screens that take care of the whole display themselves. */
const registerCustomScreen = registerComponent;

export function registerScreens() {
  registerCustomScreen(scenes.loadingID, LoadingScreen);
  registerScreen(scenes.notHereYetID, NotHereYet);
}
