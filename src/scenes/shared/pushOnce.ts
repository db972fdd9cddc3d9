/** For the screens of a modal's stack: while one comes or goes, a second press on it counts for nothing. */
import { currentLayout } from '@/platform/navigation/navigation';
import type { StackProps } from '../scenes';

/** Whether no other screen is over this one. */
const isOnTop = ({ componentId }: Pick<StackProps, 'componentId'>) =>
  currentLayout().modals.at(-1)?.stack.at(-1)?.id === componentId;

export function pushOnce(screen: Pick<StackProps, 'componentId' | 'navigate'>, name: string, props: object) {
  if (isOnTop(screen)) screen.navigate(name, props);
}

export function goBackOnce(screen: Pick<StackProps, 'componentId' | 'goBack'>) {
  if (isOnTop(screen)) screen.goBack();
}
