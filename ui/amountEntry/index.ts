export { AmountDisplay } from './AmountDisplay';
export { AmountStep, type AmountToken } from './AmountStep';
export { adjustScreen } from './adjustScreen';
export { ButtonSelector } from './ButtonSelector';
export { SelectorTiles, type TileOption } from './SelectorTiles';
export { SelectTokenButton } from './SelectTokenButton';
