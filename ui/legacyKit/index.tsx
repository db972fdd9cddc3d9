/**
 * The older kit, defined by how it differs from the current one. Its colour properties take plain colours, never
 * palette paths. They also take design tokens that depend on the theme: `color={theme.primaryText}`.
 */
import type { ComponentProps } from 'react';
import { View as ToolkitView } from 'react-native';
import { t } from '@/i18n/translator';
import { FittingText } from '@/platform/FittingText';
import { ButtonRadius as CurrentButtonRadius, Img } from '../kit';
import { box, row } from '../kit/boxes';
import { AssetTrigger, type AssetTriggerProps } from '../kit/DropTrigger';
import type { EmptyProps, TokenPicture } from '../kit/images';
import { numKey } from '../kit/inputs';
import { borderButton, Touchable, wrapper } from '../kit/pressables';
import { type Layer, styled } from '../kit/styled';
import { text } from '../kit/texts';
import { type LiteralColor, type Theme, useTheme } from '../theme';
import { Colors, theme as modes, Units } from '../tokens';
import FallbackImage from './FallbackImage';

export { CVIcon } from '../icons/CVIcon';
export {
  BoldText,
  Button,
  Card,
  CloseButton,
  Column,
  Content,
  ContentWithBackground,
  Error,
  FormButton,
  FormGroup,
  FormIcon,
  FormInput,
  FormLabel,
  HorizontalSpacer,
  Img,
  InputBorderContainer,
  InputContainer,
  InputError,
  Label,
  LeftBadge,
  LightButton,
  LoadButton,
  LoadButtonWrapper,
  NumKeyWrapper,
  NumPadWrapper,
  PasteButton,
  PickerInput,
  PlusButton,
  RegularText,
  RevisedFormInput,
  SafeAreaView,
  SectionTitle,
  SmallRegText,
  StatusBar,
  SummaryInfo,
  Tag,
  Title,
  TitleWrapper,
  TransactionCard,
  VersionText,
  VerticalSpacer,
  VoteRow,
  Warning,
} from '../kit';

/** A colour, or a design token: a function that returns the colour for the theme. */
type Literal = LiteralColor | ((props: { theme: Theme }) => LiteralColor);

/** Only changes the type: `styled` has already replaced design tokens by their colours when it calls a rule. */
const literal = (value: Literal) => value as LiteralColor;
const literalColors = {
  background: (value: Literal) => ({ backgroundColor: literal(value) }),
  borderColor: (value: Literal) => ({ borderColor: literal(value) }),
};

const legacyBox = { ...box, rules: { ...box.rules, ...literalColors } } satisfies Layer;
export const View = styled(ToolkitView, legacyBox);
export const Row = styled(ToolkitView, legacyBox, row, { rules: { background: literalColors.background } });
/** Root of a screen. The background always follows the theme; a `background` property has no effect. */
export const Container = styled(ToolkitView, legacyBox, {
  fixed: (theme: Theme) => ({ flex: 1, backgroundColor: modes.background({ theme }) }),
});

/** A text that is white in both themes, unless the caller sets a colour. */
export const Text = styled(FittingText, {
  ...text,
  fixed: { color: Colors.primaryText },
  rules: {
    ...text.rules,
    color: (value: Literal) => ({ color: literal(value) }),
    secondary: (_: true) => ({ color: Colors.greyBlue }),
    background: literalColors.background,
  },
});

export const Item = styled(ToolkitView, {
  fixed: { borderColor: Colors.secondaryText, borderBottomWidth: 0.2 },
  rules: {
    padding: (padding: number) => ({ padding }),
    height: (height: number) => ({ height }),
    borderColor: literalColors.borderColor,
    top: (_: true) => ({ borderTopWidth: 0.2 }),
  },
});

/** The colour of the button is `backgroundColor`; a `background` property has no effect. */
export const ButtonWrapper = styled(Touchable, {
  ...wrapper,
  defaults: { borderRadius: '8px' },
  rules: {
    ...wrapper.rules,
    background: (_: Literal) => ({}),
    backgroundColor: literalColors.background,
    borderColor: literalColors.borderColor,
  },
});

export const ButtonRadius = (props: ComponentProps<typeof CurrentButtonRadius>) => (
  <CurrentButtonRadius borderColor={Colors.secondaryText} {...props} />
);

export const BorderButton = styled(Touchable, {
  ...borderButton,
  fixed: { ...borderButton.fixed, borderColor: Colors.lightPurple },
});

export const NumKey = styled(Touchable, numKey, {
  rules: { background: (value: Literal) => ({ backgroundColor: literal(value), borderColor: literal(value) }) },
});

export const Empty = ({ text: caption, imgWidth = 200, imgHeight = 200, textAlign }: Omit<EmptyProps, 'style'>) => (
  <View flex={1} align="center" justify="center">
    <Img source={modes.empty({ theme: useTheme() })} contentFit="contain" width={imgWidth} height={imgHeight} />
    {caption ? (
      <Text size="tiny" align={textAlign} color={modes.primaryText}>
        {caption}
      </Text>
    ) : null}
  </View>
);

export const TokenImage = ({ width = 48, height = 48, ...props }: ComponentProps<typeof FallbackImage>) => (
  <FallbackImage
    resizeMode="cover"
    width={Units.px(width)}
    height={Units.px(height)}
    style={{ borderRadius: 8, backgroundColor: '#2E2E45' }}
    {...props}
  />
);

export function DropTrigger({ icon, ...props }: AssetTriggerProps & { icon?: TokenPicture }) {
  const color = modes.primaryText({ theme: useTheme() });
  return (
    <AssetTrigger
      {...props}
      picture={<TokenImage source={icon} testID="balance-token-image" />}
      caption={t('balance.selectAccount').toUpperCase()}
      captionColor="common.quietText"
      color={color}
      iconColor={color}
    />
  );
}
