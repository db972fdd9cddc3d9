/** Lets the user refresh a scrolling list by pulling it down. */
import type { ComponentType } from 'react';
import { type RefreshControlProps, RefreshControl as ToolkitControl } from 'react-native';

export const RefreshControl: ComponentType<RefreshControlProps> = ToolkitControl;
