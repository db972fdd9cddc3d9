/** Refreshes a scrolling list that is pulled down. */
export { RefreshControl } from 'react-native';
