/** Finds the route that handles a request, in the tables of all back ends. */
import type { Answer, BackEnd } from './types.ts';

interface Found {
  answer: Answer;
  path: string;
  params: Record<string, string>;
}

/**
 * Turns '/tx/:id' into a pattern with a named group `id` that matches one piece of the path. The
 * root '/' becomes an empty pattern that matches with or without a slash.
 */
function toPattern(path: string) {
  const pieces = path
    .split('/')
    .slice(1)
    .map((piece) => {
      if (piece.startsWith(':')) return `/(?<${piece.slice(1)}>[^/]+)`;
      // The whole rest is optional, so this group can be undefined after a match; the router then
      // returns an empty string.
      if (piece.startsWith('*')) return `(?:/(?<${piece.slice(1)}>.*))?`;
      return piece && `/${piece.replace(/[.+?()[\]]/g, '\\$&')}`;
    });
  return new RegExp(`^${pieces.join('')}/?$`);
}

export function createRouter(backEnds: BackEnd[]) {
  const tables = backEnds.map(({ prefix, routes }) => ({
    prefix,
    routes: Object.entries(routes).map(([route, answer]) => {
      const [method = '', path = ''] = route.split(' ');
      return { method, pattern: toPattern(path), answer };
    }),
  }));

  return (method: string, address: string): Found | undefined => {
    for (const { prefix, routes } of tables) {
      if (address !== prefix && !address.startsWith(`${prefix}/`)) continue;
      const path = address.slice(prefix.length) || '/';
      // Routes are tried in the order of their table, so a fixed path has to stand before a
      // parameter that would match it, too.
      for (const route of routes) {
        const match = route.method === method && route.pattern.exec(path);
        if (!match) continue;
        const params = Object.entries(match.groups ?? {}).map(([name, value]) => [
          name,
          decodeURIComponent(value ?? ''),
        ]);
        return { answer: route.answer, path: decodeURIComponent(path), params: Object.fromEntries(params) };
      }
    }
  };
}
