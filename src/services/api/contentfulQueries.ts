/** Queries to the Contentful CMS: token sales, exchanges, decentralised apps, votes and settings. */
import { requestData } from '@wallet-sdk/http';
import { SYSTEM_CONTENT } from '@/config/constants';
import { type SettingName, setting } from '@/config/settings';

type Fields = Readonly<Record<string, unknown>>;
/**
 * Values are turned into text when the query is built, so booleans and times in milliseconds can
 * be passed as they are.
 */
type Parameters = Readonly<Record<string, string | number | boolean>>;

interface Entry {
  sys: { id: string; updatedAt?: string };
  fields: Fields;
}

/**
 * `total` counts all entries that match the query, not just those in `items`. `includes` holds the
 * linked objects, grouped by kind.
 */
interface Answer {
  total: number;
  items: Entry[];
  includes?: Record<string, Entry[]>;
}

/**
 * These are the names of settings. `read` looks up their values on each request, so a space and
 * its token must be given as a matching pair.
 */
type Space = readonly [space: SettingName, token: SettingName];
const MAIN: Space = ['CONTENTFUL_SPACE', 'CONTENTFUL_TOKEN'];
const DAPPS: Space = ['DAPPS_CONTENTFUL_SPACE', 'DAPPS_CONTENTFUL_TOKEN'];

/** Fetches entries. Links to images and to other entries are replaced with the linked objects. */
async function read([space, token]: Space, parameters: Parameters): Promise<{ total: number; items: Entry[] }> {
  const query = new URLSearchParams(Object.entries(parameters).map(([name, value]) => [name, String(value)]));
  const address = `https://cdn.contentful.com/spaces/${setting(space)}/environments/master/entries?${query}`;
  const headers = { authorization: `Bearer ${setting(token)}` };
  const { total, items, includes = {} } = await requestData<Answer>(address, { headers });
  // A link carries only the id of its target, so the groups in `includes` are merged into one map
  // by id.
  const linked = new Map(Object.values(includes).flatMap((entries) => entries.map((entry) => [entry.sys.id, entry])));
  // Plain values, lists of links and links whose target isn't in `includes` are returned
  // unchanged. Only one level is followed: links inside a linked entry stay links.
  const follow = (value: unknown) => linked.get((value as Entry | undefined)?.sys?.id ?? '') ?? value;
  const resolve = ({ fields, ...rest }: Entry) => ({
    ...rest,
    fields: Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, follow(value)])),
  });
  return { total, items: items.map(resolve) };
}

/**
 * A link that `read` couldn't replace has no `fields`, so this gives undefined and the callers
 * fall back to a missing name or a null image.
 */
const fieldsOf = (value: unknown) => (value as Partial<Entry> | undefined)?.fields;

/**
 * The CMS gives file addresses that begin with two slashes and lack a scheme, so it is added here.
 */
const imageAddress = (image: unknown) => {
  const file = fieldsOf(image)?.file as { url?: string } | undefined;
  return file?.url ? `https:${file.url}` : null;
};

/**
 * A name that the entry lacks still becomes a key, with the value undefined.
 */
const pick = (fields: Fields, names: readonly string[]) =>
  Object.fromEntries(names.map((name) => [name, fields[name]]));

/**
 * The error is neither logged nor passed on, so callers can't tell a failed request from an empty
 * result. The `await` is needed, because without it a rejection would get past the `catch`.
 */
async function orEmpty<Item>(read: () => Promise<Item>): Promise<Item | never[]> {
  try {
    return await read();
  } catch {
    return [];
  }
}

/** @public */
export const BATCH_NUMBER = 30;
/**
 * A minus sorts in descending order: featured tokens come first, then verified ones, then those
 * with the lowest position, and on a tie those with the highest issued percentage.
 */
const TOKEN_ORDER = '-fields.isFeatured,-fields.isVerified,fields.position,-fields.issuedPercentage';
const BY_PLACE = { order: 'fields.listOrder' };

/** Returns the query for tokens that are on sale now. */
const baseTokenQuery = (now = Date.now()): Parameters => ({
  content_type: 'asset',
  order: TOKEN_ORDER,
  'fields.isListed': true,
  'fields.issuedPercentage[lt]': 100,
  'fields.startTime[lt]': now,
  'fields.endTime[gte]': now,
});

/**
 * Used both to select fields in the request and to copy them in `toDapp`, so a name added here
 * takes effect in both places.
 */
const DAPP_FIELDS = ['title', 'subtitle', 'url', 'rating', 'featured', 'featuredOrder'];
/**
 * The CMS omits fields that aren't selected, so everything that `toDapp` reads must be listed
 * here.
 */
const DAPP_SELECTION = [...DAPP_FIELDS, 'category', 'featuredThumb', 'thumbnail'].map((name) => `fields.${name}`);

const toDapp = ({ fields }: Entry) => ({
  ...pick(fields, DAPP_FIELDS),
  category: fieldsOf(fields.category)?.name,
  featuredThumb: imageAddress(fields.featuredThumb),
  thumbnail: imageAddress(fields.thumbnail),
});

export const ContentfulQueries = {
  async getTokens(skip = 0) {
    // `skip` counts tokens, not pages: the second batch starts at 30. The query is built anew for
    // each batch, so the sale times are compared with the current time.
    const { total, items } = await read(MAIN, { ...baseTokenQuery(), skip, limit: BATCH_NUMBER });
    const allAssets = items.map(({ sys, fields }) => ({
      ...fields,
      contentfulId: sys.id,
      ...(fields.isFeatured === true && { image: imageAddress(fields.featuredCover) }),
    }));
    // Tests for the key, not its value: a featured token without a cover has `image: null` and
    // still counts as featured.
    const isFeatured = (asset: object) => 'image' in asset;
    return {
      featured: allAssets.filter(isFeatured),
      assets: allAssets.filter((asset) => !isFeatured(asset)),
      allAssets,
      totalTokens: total,
    };
  },

  // A caller that passes its own `base` replaces the conditions for tokens on sale as well as the
  // order. At most 5 results are returned, though `total` may be higher.
  async queryToken(name = '', base = baseTokenQuery()) {
    const { total, items } = await read(MAIN, { ...base, 'fields.name[match]': name, limit: 5 });
    return { total, results: items.map(({ fields }) => fields) };
  },

  async getTokenById(id: string) {
    // There is no condition on the sale period here, so tokens whose sale has ended or hasn't
    // begun are found too.
    const { items } = await read(MAIN, { content_type: 'asset', order: TOKEN_ORDER, 'fields.id[match]': id });
    return items[0]?.fields ?? null;
  },

  async getFixedTokensV2() {
    const { items } = await read(MAIN, {
      content_type: 'asset',
      order: '-fields.isFeatured,fields.position',
      select: 'fields.name,fields.id,fields.isFeatured,fields.isVerified',
      'fields.isVerified': true,
    });
    // TRX doesn't come from the CMS and is always put first. For the others, featured takes
    // precedence: a token that is both featured and verified gets the type FEATURED.
    return [
      { name: 'TRX', id: '1', coin: 'TRX', type: 'FEATURED' },
      ...items.map(({ fields: { id, name, isFeatured, isVerified } }) => ({
        id,
        name,
        coin: 'TRX',
        type: isFeatured ? 'FEATURED' : isVerified ? 'VERIFIED' : 'NORMAL',
      })),
    ];
  },

  async getExchangeContentful() {
    const { items } = await read(MAIN, { content_type: 'exchange' });
    return items
      .filter(({ fields }) => fields.isEnabled === true)
      .map(({ fields }) => ({
        exchangeId: fields.exchangeId,
        ...pick(fields, ['firstTokenAbbr', 'secondTokenAbbr', 'isEnabled']),
        firstTokenImage: imageAddress(fields.firstTokenImage),
        secondTokenImage: imageAddress(fields.secondTokenImage),
      }));
  },

  getDAppsByCategory: (category?: { id: string; name: string }) =>
    orEmpty(async () => {
      // Without a category, or with the one named "All", no filter is sent and the dapps of all
      // categories are returned.
      const isOne = category && category.name !== 'All';
      const filter = { ...(isOne && { 'fields.category.sys.id': category.id }) };
      return (await read(DAPPS, { content_type: 'dapps', ...BY_PLACE, ...filter })).items.map(toDapp);
    }),

  getDAppsByQuery: (text?: string) =>
    orEmpty(async () => {
      const selection = { select: DAPP_SELECTION.join(','), ...(text && { query: text }) };
      return (await read(DAPPS, { content_type: 'dAppv2', ...BY_PLACE, ...selection })).items.map(toDapp);
    }),

  /** Fetches the links that contain a referral code. `url` is the link without the code, and `ref` is the code. */
  getDAppsSiteRefs: () =>
    orEmpty(async () => {
      const select = 'fields.directLink,fields.ref';
      const { items } = await read(DAPPS, { content_type: 'dAppv3', ...BY_PLACE, select });
      // For example, the link "site?r=abc" with the code "abc" gives the `url` "site?r=". Only the
      // first occurrence of the code is removed, and entries without a code are dropped.
      return items.flatMap(({ fields: { directLink, ref } }) =>
        ref ? [{ url: String(directLink ?? '').replace(String(ref), ''), ref }] : [],
      );
    }),

  async getPrivacyPolicy() {
    // Searching by id gives an empty list if the entry doesn't exist, which the check below turns
    // into an error.
    const [policy] = (await read(MAIN, { 'sys.id': SYSTEM_CONTENT })).items;
    if (!policy) throw new Error('There is no privacy policy');
    // The time of the last change comes from the entry's metadata. It is set last, so it wins over
    // a field of the same name.
    return { ...policy.fields, updatedAt: policy.sys.updatedAt };
  },

  // Resolves with the fields of the first match, with undefined if there is no vote, and with an
  // empty list if the request fails.
  getVoteByAddress: (address: string) =>
    orEmpty(async () => (await read(MAIN, { content_type: 'votes', 'fields.address': address })).items[0]?.fields),

  getDappsCategories: () =>
    orEmpty(async () =>
      (await read(DAPPS, { content_type: 'categories' })).items.map(({ sys: { id }, fields: { name } }) => ({
        id,
        name,
        title: name,
      })),
    ),

  // A stored false, 0 or empty text also gives null, like a missing setting. Unlike the queries in
  // `orEmpty`, this one rejects if the request fails.
  async getSettingsField(name: string) {
    return (await read(MAIN, { content_type: 'settings' })).items[0]?.fields[name] || null;
  },

  getDapps: () =>
    orEmpty(async () =>
      (await read(DAPPS, { content_type: 'corvaneV3', ...BY_PLACE })).items.map(({ sys, fields }) => ({
        id: sys.id,
        ...pick(fields, ['title', 'url']),
        thumbnail: imageAddress(fields.thumbnail),
      })),
    ),
};
