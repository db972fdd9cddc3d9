/** The price of a dollar in every display currency. */
import type { Currency } from '../../src/config/currencies.ts';

/**
 * Each value is how much of the currency one dollar buys: at 0.86, ten dollars are 8.60 euros. USD
 * has to stay 1, because market prices are in dollars. The rates are fixed and don't move with the
 * sandbox's clock. Keys are in capitals, since `rateOf` converts a currency to capitals before it
 * looks here. The type makes the compiler report a missing currency, but if two of the spread
 * groups held the same key, the later one would silently win. A rate of 0 would be treated as an
 * unknown currency by the price back ends.
 */
export const RATES: Record<Currency, number> = {
  ...{ USD: 1, CAD: 1.39, EUR: 0.86, BRL: 5.4, GBP: 0.75, JPY: 152, AED: 3.6725, AFN: 66, ALL: 83, AMD: 383 },
  ...{ ANG: 1.79, AOA: 912, ARS: 1430, AUD: 1.53, AWG: 1.8, AZN: 1.7, BAM: 1.68, BBD: 2, BDT: 122, BGN: 1.68 },
  ...{ BHD: 0.376, BIF: 2950, BMD: 1, BND: 1.3, BOB: 6.91, BSD: 1, BTN: 88, BWP: 13.4, BYN: 3.4, BYR: 34_000 },
  ...{ BZD: 2.01, CDF: 2300, CHF: 0.8, CLF: 0.0242, CLP: 945, CNY: 7.12, COP: 3860, CRC: 502, CUC: 1, CUP: 24 },
  ...{ CVE: 94.8, CZK: 20.9, DJF: 178, DKK: 6.42, DOP: 64, DZD: 130, EGP: 47.4, ERN: 15, ETB: 152, FJD: 2.28 },
  ...{ FKP: 0.75, GGP: 0.75, GEL: 2.71, GHS: 10.9, GIP: 0.75, GMD: 73, GNF: 8690, GTQ: 7.66, GYD: 209, HKD: 7.77 },
  ...{ HNL: 26.3, HRK: 6.48, HTG: 131, HUF: 335, IDR: 16_600, ILS: 3.27, IMP: 0.75, INR: 88, IQD: 1310 },
  ...{ IRR: 42_000, ISK: 124, JEP: 0.75, JMD: 161, JOD: 0.709, KES: 129, KGS: 87.4, KHR: 4010, KMF: 424, KPW: 900 },
  ...{ KRW: 1430, KWD: 0.307, KYD: 0.833, KZT: 530, LAK: 21_700, LBP: 89_500, LKR: 304, LRD: 183, LSL: 17.3 },
  ...{ LTL: 2.97, LVL: 0.604, LYD: 5.45, MAD: 9.25, MDL: 17, MGA: 4480, MKD: 53, MMK: 2100, MNT: 3590, MOP: 8.01 },
  ...{ MRO: 397, MUR: 45.4, MVR: 15.4, MWK: 1734, MXN: 18.4, MYR: 4.2, MZN: 63.9, NAD: 17.3, NGN: 1460, NIO: 36.8 },
  ...{ NOK: 10, NPR: 141, NZD: 1.74, OMR: 0.3845, PAB: 1, PEN: 3.38, PGK: 4.2, PHP: 58.7, PKR: 281, PLN: 3.65 },
  ...{ PYG: 7070, QAR: 3.64, RON: 4.37, RSD: 101, RUB: 80, RWF: 1450, SAR: 3.75, SBD: 8.23, SCR: 14.3, SDG: 601 },
  ...{ SEK: 9.4, SGD: 1.3, SHP: 0.75, SLL: 23_200, SOS: 571, SRD: 38.6, STD: 21_000, SVC: 8.75, SYP: 11_000 },
  ...{ SZL: 17.3, THB: 32.6, TJS: 9.2, TMT: 3.5, TND: 2.93, TOP: 2.4, TRY: 42, TTD: 6.78, TWD: 30.8, TZS: 2460 },
  ...{ UAH: 41.9, UGX: 3480, UYU: 39.9, UZS: 12_100, VEF: 21_000_000, VND: 26_300, VUV: 122, WST: 2.8, XAF: 564 },
  ...{ XAG: 0.0205, XAU: 0.00025, XCD: 2.7, XDR: 0.735, XOF: 564, XPF: 103, YER: 239, ZAR: 17.3, ZMK: 22_500 },
  ...{ ZMW: 22.5, ZWL: 322 },
};
