/** Runs one GraphQL operation over HTTP. */
import { requestJson } from '@wallet-sdk/http';

export interface GraphqlAnswer<Data> {
  data: Data;
}

export async function runGraphql<Data>(
  address: string,
  query: string,
  variables: Record<string, unknown> = {},
): Promise<GraphqlAnswer<Data>> {
  const answer = await requestJson<GraphqlAnswer<Data> & { errors?: { message?: string }[] }>(address, {
    body: { query, variables },
  });
  if (!answer.data) throw new Error(answer.errors?.[0]?.message ?? 'The answer holds no data');
  return answer;
}
