/**
 * The side of the sign card that shows what will be signed. Texts from the page scroll in an area of their own, so that
 * they can't push the buttons or the amount out of sight.
 */
import { GradientButton } from '@ui/buttons';
import { CVIcon, Text, View } from '@ui/kit';
import { Toggle } from '@ui/toggles';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTerms } from '../../base/contexts';
import { lineOf } from '../messages';
import type { FeeOptions, Signer } from '../signer';
import { groupDigits, UNLIMITED } from '../tokens';
import { OrientationSwitch } from './OrientationSwitch';
import { PriorityButton } from './PriorityButton';
import { Fields, GAP, Item, ItemWrap, Title, Value } from './parts';
import { ScrollingPart } from './ScrollingPart';

/**
 * The parent owns the decisions: this side only reports the toggle and the buttons through
 * callbacks. A chosen fee goes another way, straight to `contract.setFee`.
 */
interface Props {
  /**
   * Only the starting value. Once rendered, `OrientationSwitch` decides which layout is shown.
   */
  isPortrait: boolean;
  /**
   * Adds a label to the header and a warning bar. The buttons stay as they are.
   */
  hasRisk: boolean;
  contract: Signer;
  isAutoSign: boolean;
  onToggle: (isOn: boolean) => void;
  /** True if the user pressed "Confirm", false for "Reject". */
  onSubmit: (isConfirmed: boolean) => void;
}

/**
 * `OrientationSwitch` calls the render functions as plain functions, so they return elements and
 * let React mount each layout as a component of its own. Turning the phone therefore mounts the
 * other layout anew, and state below it, such as the marked fee in `Fees`, starts again from the
 * contract.
 */
export const SignDetails = (props: Props) => (
  <OrientationSwitch
    initOrientation={props.isPortrait}
    itemProps={props}
    renderPortrait={(item) => <Portrait {...item} />}
    renderLandcape={(item) => <Landscape {...item} />}
  />
);

/**
 * Only `Content` scrolls. Amount, site, warning, fees and buttons stand outside it and stay in
 * view. In this kit, `vertical` places children side by side, so the two buttons of 49% share a
 * row and `space-between` leaves 2% between them.
 */
function Portrait(props: Props) {
  const { contract, hasRisk } = props;
  return (
    <View style={styles.face}>
      <Header hasRisk={hasRisk} />
      <View style={styles.rows}>
        <Amount contract={contract} />
        <Site url={contract.url} />
        {hasRisk && <Warning />}
      </View>
      <Content>
        <Message contract={contract} />
        {contract.contractAddress && <Address contract={contract} />}
        <Method contract={contract} />
      </Content>
      <Fees contract={contract} />
      <View vertical justify="space-between" style={styles.portraitButtons}>
        <Buttons {...props} width="49%" />
      </View>
      <View style={styles.line} />
      <AutoSign {...props} />
    </View>
  );
}

/**
 * Shows the same parts as `Portrait`, but puts the callee and the call in two columns that scroll
 * separately.
 */
function Landscape(props: Props) {
  const { contract, hasRisk } = props;
  // Falsy if there is no contract address, as `call` below is without a message or method.
  // `filter(Boolean)` then drops that column, and the remaining one takes the full width through
  // its `flex={1}`. A plain message without an address thus fills the whole row.
  const callee = contract.contractAddress && <Address contract={contract} isWrapped />;
  const call = (contract.message || contract.contractMethod) && (
    <>
      <Message contract={contract} />
      <Method contract={contract} />
    </>
  );
  // In a contract call, the details say who receives the money, so the details come first.
  const columns = contract.details.length > 0 ? [call, callee] : [callee, call];
  return (
    <View style={styles.face}>
      <Header hasRisk={hasRisk} />
      <View vertical style={[styles.rows, styles.columns]}>
        <View flex={1}>
          <Site url={contract.url} />
        </View>
        {contract.amount !== null && (
          <View flex={1}>
            <Amount contract={contract} />
          </View>
        )}
      </View>
      {hasRisk && <Warning />}
      <View vertical style={[styles.face, styles.columns]}>
        {columns.filter(Boolean).map((column, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they change with the request alone.
          <View key={place} flex={1}>
            <Content>{column}</Content>
          </View>
        ))}
      </View>
      <Fees contract={contract} />
      <View vertical align="center" style={styles.landscapeButtons}>
        <View flex={1}>
          <AutoSign {...props} />
        </View>
        <Buttons {...props} width="25%" />
      </View>
    </View>
  );
}

function Header({ hasRisk }: Pick<Props, 'hasRisk'>) {
  const { get } = useTerms();
  return (
    <View vertical align="center" justify="space-between" style={styles.header}>
      <Title>{get('sign.title')}</Title>
      {hasRisk && (
        <View vertical align="center" style={styles.risk}>
          <Text color="browser.sign.details.highRisk.background" numberOfLines={1} style={styles.riskText}>
            {get('sign.details.highRisk.highRisk')}
          </Text>
          <CVIcon name="error" size={30} color="browser.sign.details.highRisk.background" />
        </View>
      )}
    </View>
  );
}

/**
 * `ItemWrap` sets a minimum height of 44, which would win over a smaller `height`. The bar's style
 * therefore lowers `minHeight` to 25 too. The text has one line at this height, so it shrinks to
 * fit instead of wrapping.
 */
const Warning = () => (
  <ItemWrap isError align="center" style={styles.warning}>
    <Text color="white" numberOfLines={1} adjustsFontSizeToFit style={styles.warningText}>
      {useTerms().get('sign.details.highRisk.message')}
    </Text>
  </ItemWrap>
);

interface PartProps {
  contract: Signer;
}

/**
 * Distinguishes three cases: null draws nothing, `UNLIMITED` is replaced by a word, and anything
 * else gets its digits grouped. The check is for null alone, so an amount of zero is still shown.
 * The asset's abbreviation goes through `lineOf`, which spells out hidden characters and line
 * breaks. Without an asset, the amount stands alone.
 */
function Amount({ contract }: PartProps) {
  const { get } = useTerms();
  if (contract.amount === null) return null;
  const amount = contract.amount === UNLIMITED ? get('sign.details.unlimited') : groupDigits(contract.amount);
  return (
    <Item
      title={get('sign.details.amount')}
      value={`${amount} ${lineOf(contract.asset()?.abbr ?? '')}`}
      testID="sign-amount"
    />
  );
}

/**
 * Maximum length of a site's name (scheme and host) that leaves enough room for the rest of the URL on the same line.
 * After a longer name, the rest of the URL gets a line of its own.
 */
const SHORT_NAME = 32;

/**
 * Always shows the whole name of the site, however long the rest of the URL is. Otherwise a long URL could hide which
 * site asks.
 */
function Site({ url }: Pick<Signer, 'url'>) {
  const { get } = useTerms();
  const name = url ? `${url.protocol}//${url.host}` : '';
  const rest = url ? `${url.pathname}${url.search}${url.hash}` : '/';
  return (
    <Item title={get('sign.details.site')} testID="sign-site">
      <View vertical={name.length <= SHORT_NAME}>
        <Value>{name}</Value>
        {rest !== '/' && (
          <Value font="regular" numberOfLines={1} style={styles.path}>
            {rest}
          </Value>
        )}
      </View>
    </Item>
  );
}

/**
 * In portrait, the address has the full width and shrinks to fit one line. In a landscape column,
 * `isWrapped` lets it run over several lines at normal size.
 */
function Address({ contract, isWrapped }: PartProps & { isWrapped?: boolean }) {
  const { get } = useTerms();
  return (
    <Item title={get('sign.details.contract')} testID="sign-contract">
      <Value numberOfLines={isWrapped ? undefined : 1} adjustsFontSizeToFit={!isWrapped}>
        {contract.contractAddress}
      </Value>
    </Item>
  );
}

/**
 * The message is passed on as it is, so its line breaks are kept, unlike the method's name, which
 * becomes a single line. `useTerms` stands before the early return because hooks must run in the
 * same order on each render.
 */
function Message({ contract }: PartProps) {
  const { get } = useTerms();
  if (!contract.message) return null;
  return <Item title={get('sign.details.contract')} value={contract.message} testID="sign-message" />;
}

/**
 * The details are drawn only together with a method name, so a signer that fills `details` must
 * set `contractMethod` too. If `details` is empty, the name stands alone.
 */
function Method({ contract }: PartProps) {
  const { get } = useTerms();
  if (!contract.contractMethod) return null;
  return (
    <Item title={get('sign.details.contractMethod')} value={lineOf(contract.contractMethod)} testID="sign-method">
      <Fields fields={contract.details} />
    </Item>
  );
}

const Content = (props: { children: ReactNode }) => (
  <ScrollingPart moreLabel={useTerms().get('sign.details.contractMethod')} {...props} />
);

/**
 * Gives the order of the buttons. Each name is also a key of `FeeOptions` and the end of a term's
 * key and of a test ID.
 */
const FEES: (keyof FeeOptions)[] = ['economy', 'regular', 'fast'];

/**
 * Keeps the chosen price in its own state, because calling `setFee` doesn't in itself make React
 * draw again. Prices are per unit of gas in wei, while the buttons show the total: 20_000_000_000
 * times a gas limit of 21_000 is 420_000_000_000_000 wei, shown as 0.00042 ETH. `toFixed()` avoids
 * exponents for tiny fees. The mark goes by price, so two options with equal prices are both
 * marked.
 */
function Fees({ contract }: PartProps) {
  const { get } = useTerms();
  const { feeOptions, gasLimit } = contract;
  const [chosen, setChosen] = useState(contract.gasPrice);
  if (!feeOptions) return null;
  // `setFee` receives the price per unit of gas, not the total on the button.
  const choose = (price: number) => {
    setChosen(price);
    contract.setFee?.(price);
  };
  return (
    <View vertical justify="space-between" role="radiogroup" style={styles.fees}>
      {FEES.map((name) => (
        <PriorityButton
          key={name}
          title={get(`sign.fees.${name}`).toUpperCase()}
          testID={`sign-fee-${name}`}
          value={new BigNumber(feeOptions[name]).times(gasLimit).shiftedBy(-18).toFixed()}
          isSelected={feeOptions[name] === chosen}
          onPress={() => choose(feeOptions[name])}
        />
      ))}
    </View>
  );
}

/**
 * Returns a fragment, so both buttons become direct children of the caller's row and `width` is a
 * share of that row.
 */
function Buttons({ onSubmit, width }: Pick<Props, 'onSubmit'> & { width: `${number}%` }): ReactNode {
  const { get } = useTerms();
  return (
    <>
      <GradientButton
        text={get('sign.buttons.reject')}
        color="browser.sign.buttons.cancel.colors"
        size="medium"
        width={width}
        onPress={() => onSubmit(false)}
        testID="sign-reject"
      />
      <GradientButton
        text={get('sign.buttons.confirm')}
        color="browser.sign.buttons.submit.colors"
        size="medium"
        width={width}
        onPress={() => onSubmit(true)}
        testID="sign-confirm"
      />
    </>
  );
}

/**
 * The toggle displays `isAutoSign` and keeps no value of its own, so it depends on the parent to
 * store what `onToggle` reports. It is disabled unless the contract allows automatic signing.
 */
function AutoSign({ contract, isAutoSign, onToggle }: Props) {
  const { get } = useTerms();
  return (
    <View vertical align="center" style={styles.autoSign}>
      <Toggle
        name={get('sign.autosign.title')}
        value={isAutoSign}
        disabled={!contract.canAutoSign}
        onSyncPress={onToggle}
        testID="sign-auto"
      />
      <View style={styles.autoSignTexts}>
        <Text color="browser.sign.title" style={styles.autoSignTitle}>
          {get('sign.autosign.title')}
        </Text>
        <Text font="regular" color="browser.sign.listItem.title" style={styles.autoSignText}>
          {get('sign.autosign.message')}
        </Text>
      </View>
    </View>
  );
}

/**
 * React Native doesn't shrink views by default. The scrolling content gives way because `face`
 * shrinks, both as the whole layout and as the row of landscape columns.
 */
const styles = StyleSheet.create({
  /** The card is as high as its content, but shrinks if there isn't enough room. */
  face: { flexShrink: 1 },
  header: { height: 36, marginBottom: GAP },
  risk: { gap: 6 },
  riskText: { fontSize: 16 },
  rows: { gap: GAP, marginBottom: GAP },
  columns: { gap: GAP },
  warning: { minHeight: 25, height: 25, paddingVertical: 0 },
  warningText: { fontSize: 11 },
  path: { opacity: 0.8, flexShrink: 1 },
  fees: { marginTop: GAP },
  portraitButtons: { marginTop: 12 },
  line: { height: 1, marginVertical: 10, backgroundColor: '#3D3F70' },
  landscapeButtons: { marginTop: 12, gap: 10 },
  autoSign: { gap: 12 },
  autoSignTexts: { flexShrink: 1 },
  autoSignTitle: { fontSize: 12, lineHeight: 18 },
  autoSignText: { fontSize: 10, lineHeight: 14 },
});
