/** Refreshes a scrolling list that is pulled down. */
import type { ComponentType } from 'react';
import { type RefreshControlProps, RefreshControl as ToolkitControl } from 'react-native';

export const RefreshControl: ComponentType<RefreshControlProps> = ToolkitControl;
