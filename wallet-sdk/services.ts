/**
 * The maker's services behind the wallet: the user's configuration, token ratings, app reviews and community votes.
 * An operation is a POST of its request to the path of its name, such as "/getTokenRatings"; both sides are JSON.
 */
import type { JsonRequest } from './http.ts';

export interface CategoryRate {
  id: string;
  /** 1 to 5. */
  rate: number;
}

export interface Review {
  rate: number;
  description: string;
  options: string[];
}

export interface TokenRatings {
  /** 0 to 5, like those of the categories. */
  average: number;
  categoryAverages: { id: string; category: string; average: number }[];
}

export function createServices(node: string, request: JsonRequest) {
  const operation =
    <Request extends object, Answer>(name: string) =>
    (body = {} as Request) =>
      request(`${node}/${name}`, { body }) as Promise<Answer>;

  return {
    getTokenRatings: operation<{ tokenID: string }, TokenRatings>('getTokenRatings'),
    getUserTokenRatings: operation<
      { tokenID: string; mainAddress: string },
      { token?: { categories: CategoryRate[]; updatedAt: number } }
    >('getUserTokenRatings'),
    setTokenRatingsReview: operation<
      { rating: { mainAddress: string; token: { id: string; categories: CategoryRate[] } } },
      unknown
    >('setTokenRatingsReview'),

    loadReviews: operation<{ deviceID: string; app: string }, { rating?: Review & { appversion: string } }>(
      'loadReviews',
    ),
    saveReviews: operation<
      {
        review: {
          deviceID: string;
          mainAddress: string;
          ratings: (Review & { model: string; appVersion: string; app: string })[];
        };
      },
      unknown
    >('saveReviews'),

    loadAllVotes: operation<{ type: number }, { votes: { id: string; count: string }[] }>('loadAllVotes'),
    loadUserVotes: operation<{ type: number; mainAddress: string }, { votes: string[] }>('loadUserVotes'),
    saveUserVote: operation<{ type: number; mainAddress: string; votes: string[] }, unknown>('saveUserVote'),

    /** `configs` is what was saved last for the address. */
    loadConfigs: operation<{ mainAddress: string }, { result: boolean; configs?: object }>('loadConfigs'),
    /**
     * `configs` is a JSON text whose `mainAddress` owns it; `signature` is that address's, over the Keccak-256 hash of
     * "\x19Pelora User Configuration:\n" and the text. The service takes nothing else.
     */
    saveConfigs: operation<{ configs: string; signature: string }, unknown>('saveConfigs'),
  };
}
