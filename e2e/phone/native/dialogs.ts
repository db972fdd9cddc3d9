/** Fake for the phone's own alerts. An alert waits in `device.alerts` until the test presses one of its buttons. */
import type { Device } from '../device';
import type { FakeModule } from './twins';

interface AndroidAlert {
  title?: string;
  message?: string;
  buttonNegative?: string;
  buttonNeutral?: string;
  buttonPositive?: string;
}

interface IosAlert {
  title?: string;
  message?: string;
  /**
   * Each button is an object with a single entry. The value is the button's text, and the key is what the app receives
   * when the button is pressed.
   */
  buttons?: Record<string, string>[];
}

export function dialogModules({ os, alerts }: Device): Record<string, FakeModule> {
  if (os === 'ios') {
    return {
      AlertManager: {
        alertWithArgs({ title, message, buttons = [] }: IosAlert, done: (key: number, text: string) => void) {
          const all = buttons.flatMap((button) => Object.entries(button));
          if (all.length === 0) all.push(['0', 'OK']);
          const answer = (index: number) => done(Number(all[index]?.[0]), '');
          alerts.push({ title, message, buttons: all.map(([, text]) => text), answer });
        },
      },
    };
  }
  const keys = { buttonNeutral: -3, buttonNegative: -2, buttonPositive: -1 };
  return {
    DialogManagerAndroid: {
      getConstants: () => ({ buttonClicked: 'buttonClicked', dismissed: 'dismissed', ...keys }),
      showAlert(config: AndroidAlert, _fail: unknown, done: (action: string, key?: number) => void) {
        const names = (Object.keys(keys) as (keyof typeof keys)[]).filter((name) => config[name] !== undefined);
        const answer = (index: number) => {
          const name = names[index];
          if (name) done('buttonClicked', keys[name]);
          else done('dismissed');
        };
        const buttons = names.map((name) => config[name] ?? '');
        alerts.push({ title: config.title, message: config.message, buttons, answer });
      },
    },
  };
}
