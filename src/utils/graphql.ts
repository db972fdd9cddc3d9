/** Runs one GraphQL operation over HTTP. */
import { NoAnswer, Refused, requestData } from '@wallet-sdk/http';

export interface GraphqlAnswer<Data> {
  data: Data;
}

export async function runGraphql<Data>(
  address: string,
  query: string,
  variables: Record<string, unknown> = {},
): Promise<GraphqlAnswer<Data>> {
  const answer = await requestData<GraphqlAnswer<Data | null> & { errors?: { message?: string }[] }>(address, {
    body: { query, variables },
  });
  const [error] = answer.errors ?? [];
  // If there are errors, the fields that failed are null. If all fields are null, the whole operation has failed.
  const isEmpty = !answer.data || Object.values(answer.data).every((field) => field === null);
  if (error && isEmpty) throw new Refused(error.message ?? 'The operation failed');
  if (!answer.data) throw new NoAnswer('The answer holds no data');
  return answer as GraphqlAnswer<Data>;
}
