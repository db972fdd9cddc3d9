/** Tiles for choosing a coin or token: `Item` for a row, `AllTokensItem` for a grid. */
import { Text, TokenImage, Touchable, VerticalSpacer } from '@ui/kit';
import { type Color, useTheme } from '@ui/theme';
import { StyleSheet, View } from 'react-native';
import noImage from '@/assets/pictures/zel-no-image.svg';
import { isUSDT } from '@/utils/assets';
import { isUrl } from '@/utils/texts';

type Icon = { uri: string } | string | number | null | undefined | '';

/** Returns the image source for an asset's icon, or a placeholder if the icon isn't a URL. */
function pictureOf(icon: Icon) {
  const uri = typeof icon === 'object' ? icon?.uri : icon;
  return isUrl(uri) ? { uri } : noImage;
}

interface Props {
  name?: string;
  assetId: string;
  icon: Icon;
  /**
   * Icon of the asset's chain. Shown for USDT, and for every tile that has a `chain`, because such tokens exist on
   * several chains.
   */
  familyIcon?: Icon;
  /** Name of the asset's chain. Set if another tile has the same name. */
  chain?: string;
  selected?: boolean;
  testID: string;
  onPress: () => void;
}

interface TileStyle {
  size: number;
  unselectedColor: Color;
}

const Face = ({ name, assetId, icon, familyIcon, chain, selected, size, unselectedColor }: Props & TileStyle) => (
  <>
    <TokenImage
      source={pictureOf(icon)}
      sourceFamily={familyIcon && (chain || isUSDT(assetId)) ? pictureOf(familyIcon) : undefined}
      width={size}
      height={size}
    />
    <VerticalSpacer size={chain ? 'xsmall' : 'small'} />
    <Text size="xsmall" numberOfLines={1} color={selected ? 'common.text' : unselectedColor}>
      {name}
    </Text>
    {chain ? (
      <Text size="tiny" lineHeight={12} numberOfLines={1} color="common.quietText">
        {chain}
      </Text>
    ) : null}
  </>
);

export const Item = (props: Props) => {
  const { borderColor, secondaryBackground } = useTheme().common;
  return (
    <Touchable
      role="radio"
      aria-checked={props.selected}
      testID={props.testID}
      onPress={props.onPress}
      style={[styles.item, { borderColor }, props.selected && { backgroundColor: secondaryBackground }]}
    >
      <Face {...props} size={40} unselectedColor="common.quietText" />
    </Touchable>
  );
};

export const AllTokensItem = (props: Props) => {
  const { borderColor, secondaryBackground } = useTheme().common;
  return (
    <Touchable
      role="radio"
      aria-checked={props.selected}
      testID={props.testID}
      onPress={props.onPress}
      style={[styles.cell, props.selected && { borderColor, backgroundColor: secondaryBackground }]}
    >
      <Face {...props} size={56} unselectedColor="selectAccount.unselectedTokenAbbr" />
    </Touchable>
  );
};

/** Empty cell. Fills up the last row of a grid, so that the tiles in it are as wide as those above. */
export const EmptyCell = () => <View style={styles.cell} />;

const styles = StyleSheet.create({
  item: { width: 60, height: 80, borderWidth: 1, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  cell: {
    flex: 1,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: 8,
    paddingVertical: 8,
    alignItems: 'center',
  },
});
