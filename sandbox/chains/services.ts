/**
 * Services of the wallet's developers, which the wallet SDK uses: configurations signed by their owners, ratings,
 * reviews and votes.
 */
import { keccak256, recoverAddress, toUtf8Bytes } from 'ethers';
import { TronWeb } from 'tronweb';
import type { CategoryRate, createServices as createClient, Review } from '../../wallet-sdk/services.ts';
import { type BackEnd, Reply, type SandboxRequest, type SandboxWorld } from '../types.ts';

type Client = ReturnType<typeof createClient>;
/** A function for each operation of the SDK's client, with the same requests and results. */
type Operations = {
  /**
   * Mapped over the client's methods, so a method added to the SDK's client doesn't compile here
   * until it has an operation. `Reply` is allowed as a result for operations that refuse with a
   * status of their own.
   */
  [Name in keyof Client]: (
    request: NonNullable<Parameters<Client[Name]>[0]>,
  ) => Awaited<ReturnType<Client[Name]>> | Reply;
};

const CATEGORIES = ['team', 'roadmap', 'technology', 'usability', 'white_paper', 'community'].map(
  (name) => `${name}_rating`,
);
/** Number of made-up ratings that each token has from other users. */
const OTHERS = 20;
/**
 * `SITE_VOTES` is the `type` of votes for sites in the wallet's browser. `OTHER_VOTES` contains made-up numbers of
 * votes from other users, by site.
 */
const SITE_VOTES = 1;
const OTHER_VOTES: Record<string, number> = { tidepool: 214, orchard: 187, lanternscan: 96 };

/**
 * The prefix ties a signature to this one purpose: the same text signed as a message for a web
 * page has another digest. Signer and checker must use exactly this text, byte for byte.
 */
export const digestOfConfigs = (text: string) => keccak256(toUtf8Bytes(`\x19Pelora User Configuration:\n${text}`));

/**
 * Recovers the signer's address from the signature and compares it with the claimed one. Ethereum
 * and TRON derive the same 20 bytes from a key; TRON's hex form has 41 before them, where ethers
 * has 0x and mixed case. A malformed address or signature throws, which counts as not signed.
 */
function isSignedBy(address: string, text: string, signature: string): boolean {
  try {
    return (
      TronWeb.address.toHex(address) === `41${recoverAddress(digestOfConfigs(text), signature).slice(2).toLowerCase()}`
    );
  } catch {
    return false;
  }
}

export function createServices(world: SandboxWorld): BackEnd {
  const configs = new Map<string, object>();
  const ratings: { tokenID: string; mainAddress: string; categories: CategoryRate[]; updatedAt: number }[] = [];
  const reviews = new Map<string, Review & { appversion: string }>();
  const votes: { type: number; mainAddress: string; votes: string[] }[] = [];

  /** Average of the ratings that wallets have sent to the sandbox and the made-up ratings of other users. */
  function average(tokenID: string, category: string): number {
    // Between 3 and 5, and the same at each call, because the random numbers are named after the
    // token and the category.
    const others = 3 + 2 * world.random(`rating/${tokenID}/${category}`)();
    // A rate of 0 means that the user hasn't rated this category, so it mustn't lower the average.
    const given = ratings
      .filter((rating) => rating.tokenID === tokenID)
      .flatMap(({ categories }) => categories.filter(({ id, rate }) => id === category && rate > 0));
    // The made-up ratings weigh as much as 20 users. If their average is 4, a single 5 gives (80 +
    // 5) / 21, about 4.05.
    return given.reduce((sum, { rate }) => sum + rate, OTHERS * others) / (OTHERS + given.length);
  }

  const operations: Operations = {
    getTokenRatings({ tokenID }) {
      const categoryAverages = CATEGORIES.map((id) => ({ id, category: id, average: average(tokenID, id) }));
      const sum = categoryAverages.reduce((total, one) => total + one.average, 0);
      return { average: sum / CATEGORIES.length, categoryAverages };
    },
    getUserTokenRatings({ tokenID, mainAddress }) {
      // A wallet that hasn't rated the token gets every category with rate 0, not an error or an
      // empty list.
      const own = ratings.find((rating) => rating.tokenID === tokenID && rating.mainAddress === mainAddress);
      const { categories, updatedAt } = own ?? { categories: CATEGORIES.map((id) => ({ id, rate: 0 })), updatedAt: 0 };
      return { token: { categories, updatedAt } };
    },
    setTokenRatingsReview({ rating: { mainAddress, token } }) {
      // A wallet has at most one rating per token, so a new one replaces the old. The check for -1
      // is needed because `splice(-1, 1)` would remove the last rating, which belongs to someone
      // else.
      const place = ratings.findIndex((rating) => rating.tokenID === token.id && rating.mainAddress === mainAddress);
      if (place >= 0) ratings.splice(place, 1);
      ratings.push({ tokenID: token.id, mainAddress, categories: token.categories, updatedAt: world.now() });
      return {};
    },
    loadReviews: ({ deviceID, app }) => ({ rating: reviews.get(`${app}/${deviceID}`) }),
    saveReviews({ review: { deviceID, ratings } }) {
      // One request can review several apps. Each review is stored by app and device, so a later
      // one for the same pair replaces it.
      for (const { app, appVersion, rate, description, options } of ratings) {
        reviews.set(`${app}/${deviceID}`, { rate, description, options, appversion: appVersion });
      }
      return {};
    },
    loadAllVotes({ type }) {
      // Lists each id once, whether it has made-up votes, votes cast here or both. Two wallets
      // that vote for 'tidepool' raise its 214 to '216'. Types other than sites start from zero.
      const cast = votes.filter((one) => one.type === type).flatMap((one) => one.votes);
      const others = type === SITE_VOTES ? OTHER_VOTES : {};
      return {
        votes: [...new Set([...Object.keys(others), ...cast])].map((id) => ({
          id,
          count: String((others[id] ?? 0) + cast.filter((one) => one === id).length),
        })),
      };
    },
    loadUserVotes: ({ type, mainAddress }) => ({
      votes: votes.find((one) => one.type === type && one.mainAddress === mainAddress)?.votes ?? [],
    }),
    saveUserVote(vote) {
      // The new list replaces the wallet's earlier one of this type as a whole, so leaving out an
      // id takes that vote back. `loadUserVotes` relies on there being only one entry.
      const place = votes.findIndex((one) => one.type === vote.type && one.mainAddress === vote.mainAddress);
      if (place >= 0) votes.splice(place, 1);
      votes.push(vote);
      return {};
    },
    loadConfigs({ mainAddress }) {
      const saved = configs.get(mainAddress);
      return { result: saved !== undefined, configs: saved };
    },
    saveConfigs({ configs: text, signature }) {
      // The owner is named in the signed text itself, so a signature only allows a change to the
      // signer's own entry. The check uses the text as received: serializing the parsed object
      // again could change spaces and with them the digest.
      const saved: { mainAddress: string } = JSON.parse(text);
      if (!isSignedBy(saved.mainAddress, text, signature)) return new Reply(403, { error: 'Not signed by its owner' });
      configs.set(saved.mainAddress, saved);
      return {};
    },
  };

  // Each operation becomes a POST route with its own name, so a new one needs no further
  // registration.
  return {
    prefix: '/services',
    routes: Object.fromEntries(
      Object.entries(operations).map(([name, run]) => [
        `POST /${name}`,
        ({ body }: SandboxRequest) => run(body as never),
      ]),
    ),
  };
}
