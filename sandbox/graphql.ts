/** A GraphQL back end from its schema and a function for each of its root fields. It refuses what the schema doesn't have. */
import { buildSchema, graphql } from 'graphql';
import type { BackEnd } from './types.ts';

/** `fields` get the arguments of the query, such as `{ coin: "BTC" }`. */
export function createGraphql(prefix: string, text: string, fields: object): BackEnd {
  const schema = buildSchema(text);
  return {
    prefix,
    routes: {
      'POST /': ({ body }) => {
        const { query, variables } = body as { query?: string; variables?: Record<string, unknown> };
        return graphql({ schema, source: query ?? '', variableValues: variables, rootValue: fields });
      },
    },
  };
}
