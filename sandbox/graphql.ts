/**
 * Creates a GraphQL back end from its schema. Queries for fields that aren't in the schema fail, as on a real server.
 */
import { buildSchema, graphql } from 'graphql';
import type { BackEnd } from './types.ts';

/**
 * `fields` contains, for each field of the schema's query type, its value or a function that returns it. Functions get
 * the query's arguments, such as `{ coin: "BTC" }`.
 */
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
