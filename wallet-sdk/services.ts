/**
 * Client of the wallet maker's services: the user's configuration, token ratings, app reviews and community votes. Each
 * operation sends a POST request to the path of its name, such as "/getTokenRatings". Request and response are JSON.
 */
import type { JsonRequest } from './http.ts';

export interface CategoryRate {
  id: string;
  /** From 1 to 5. */
  rate: number;
}

export interface Review {
  rate: number;
  description: string;
  options: string[];
}

export interface TokenRatings {
  /** From 0 to 5, like the averages of the categories. */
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

    /** Loads the configuration that was last saved for an address, and returns it as `configs`. */
    loadConfigs: operation<{ mainAddress: string }, { result: boolean; configs?: object }>('loadConfigs'),
    /**
     * Saves the configuration of an address. `configs` is JSON text that contains the address as `mainAddress`.
     * `signature` is made with that address's key over the Keccak-256 hash of "\x19Pelora User Configuration:\n"
     * followed by `configs`. The service refuses a configuration without the right signature.
     */
    saveConfigs: operation<{ configs: string; signature: string }, unknown>('saveConfigs'),
  };
}
