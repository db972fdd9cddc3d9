/*
 * Shows the picture assets of the app in groups: coin marks, pictures of the theme, pictures
 * chosen by mode, layered result pictures, and faces with a banner and logo. Some sources are
 * imported directly, while others are read from the current theme, so those groups change when the
 * theme does. Picture gives most of them a common box, and the sources often serve as React keys
 * as well.
 */
import { StyleSheet } from 'react-native';
import ava from '@/assets/coins/ava.svg';
import bch from '@/assets/coins/bch.svg';
import bnb from '@/assets/coins/bnb.svg';
import bsc from '@/assets/coins/bsc.svg';
import btc from '@/assets/coins/btc.svg';
import dash from '@/assets/coins/dash.svg';
import dgb from '@/assets/coins/dgb.svg';
import doge from '@/assets/coins/doge.svg';
import eth from '@/assets/coins/eth.svg';
import ltc from '@/assets/coins/ltc.svg';
import rux from '@/assets/coins/rux.svg';
import trx from '@/assets/coins/trx.svg';
import usdt from '@/assets/coins/usdt.svg';
import xrp from '@/assets/coins/xrp.svg';
import zbtc from '@/assets/coins/zbtc.svg';
import zel from '@/assets/coins/zel.svg';
import zeth from '@/assets/coins/zeth.svg';
import zfi from '@/assets/coins/zfi.svg';
import icon from '@/assets/pictures/pelora-icon.svg';
import failedCircle from '@/assets/pictures/result-circle-failed.svg';
import partialCircle from '@/assets/pictures/result-circle-partial.svg';
import successCircle from '@/assets/pictures/result-circle-success.svg';
import failed from '@/assets/pictures/result-failed.svg';
import partial from '@/assets/pictures/result-partial.svg';
import sparks from '@/assets/pictures/result-sparks.svg';
import success from '@/assets/pictures/result-success.svg';
import banner from '@/assets/pictures/staking-banner.svg';
import topTier from '@/assets/pictures/top-tier.svg';
import unhappy from '@/assets/pictures/voto-1.svg';
import displeased from '@/assets/pictures/voto-2.svg';
import indifferent from '@/assets/pictures/voto-3.svg';
import pleased from '@/assets/pictures/voto-4.svg';
import happy from '@/assets/pictures/voto-5.svg';
import { Img, Row, TokenImage, View } from '../../kit';
import { useTheme } from '../../theme';
import { theme as modes } from '../../tokens';
import { Sample } from '../Sample';

/**
 * The sources are used as React keys, so a coin may appear here once. Of these, usdt alone is
 * drawn with a second mark, that of trx.
 */
const COINS = [trx, btc, eth, ltc, dgb, doge, dash, bnb, xrp, bch, bsc, rux, zel, zfi, zbtc, zeth, ava, usdt];
const FACES = [unhappy, displeased, indifferent, pleased, happy];
/**
 * A pair holds the circle at the back and the mark at the front. The const assertion keeps them as
 * tuples, so both positions are known to exist.
 */
const RESULTS = [
  [successCircle, success],
  [partialCircle, partial],
  [failedCircle, failed],
] as const;

/**
 * The source is a number because bundled assets are passed around as such, which also lets them
 * serve as keys.
 */
interface PictureProps {
  source: number;
  width: number;
  height?: number;
}

/**
 * Leaving out the height gives a square: width 100 makes a box of 100 by 100, while topTier passes
 * 65 and 70. The default reads width, so width must come before height in the destructuring. With
 * contain, a picture of another shape is fitted into the box without being cropped.
 */
const Picture = ({ source, width, height = width }: PictureProps) => (
  <Img source={source} contentFit="contain" width={width} height={height} />
);

export function Pictures() {
  const theme = useTheme();
  // These entries are functions that take an object with the theme and return a source. They are
  // called during rendering with the current theme, so a change of theme picks other pictures. The
  // results are the keys too, so two entries must not return the same picture.
  const ofMode = [
    modes.security,
    modes.vote,
    modes.addressBook.feature,
    modes.multipleAccounts,
    modes.addressBook.empty,
    modes.biometry,
  ];
  // In the results, three absolutely positioned layers share one box of 110 by 110 and are painted
  // in array order: circle, sparks, mark. Another order would let the circle cover the rest. Among
  // the theme pictures, refresh and zelVip get a width of 36 in place of 100.
  return (
    <>
      <Sample name="Marks of coins and tokens">
        <Row wrap="wrap" style={styles.row}>
          {COINS.map((coin) => (
            <TokenImage key={coin} source={coin} sourceFamily={coin === usdt ? trx : undefined} />
          ))}
        </Row>
      </Sample>
      <Sample name="Pictures of the theme">
        <Row wrap="wrap" align="center" style={styles.row}>
          {Object.entries(theme.images).map(([name, source]) => (
            <Picture key={name} source={source} width={name === 'refresh' || name === 'zelVip' ? 36 : 100} />
          ))}
        </Row>
      </Sample>
      <Sample name="Welcome, empty lists, biometry">
        <Row wrap="wrap" style={styles.row}>
          {ofMode.map((picture) => (
            <Picture key={picture({ theme })} source={picture({ theme })} width={100} />
          ))}
        </Row>
      </Sample>
      <Sample name="Results">
        <Row justify="space-between">
          {RESULTS.map((layers) => (
            <View key={layers[0]} width={110} height={110}>
              {[layers[0], sparks, layers[1]].map((layer) => (
                <View key={layer} position="absolute">
                  <Picture source={layer} width={110} />
                </View>
              ))}
            </View>
          ))}
        </Row>
      </Sample>
      <Sample name="Review, tiers, banner, logo">
        <Row wrap="wrap" align="center" style={styles.row}>
          {FACES.map((face) => (
            <Picture key={face} source={face} width={52} />
          ))}
          <Picture source={topTier} width={65} height={70} />
          <Picture source={icon} width={64} />
        </Row>
        <Img source={banner} style={styles.banner} />
      </Sample>
    </>
  );
}

/**
 * The banner style sets a height and no width, so its width is left to the layout.
 */
const styles = StyleSheet.create({
  row: { gap: 12 },
  banner: { marginTop: 12, height: 120, borderRadius: 8 },
});
