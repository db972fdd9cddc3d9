/** Names of well-known TRON tokens, for tokens that the wallet's database doesn't contain. */
import { RUX_ADDRESS, TETHER_TOKEN_ADDRESS } from '@/config/tokens';

/**
 * Each pair becomes an object whose symbol also serves as its name: ['1002000', 'BTT'] becomes {
 * id: '1002000', symbol: 'BTT', name: 'BTT' }. Ids are contract addresses, whose letter case
 * matters, or numbers kept as text; '1' stands for TRX itself. The type assertion promises both
 * values, so the compiler doesn't report a row without a symbol.
 */
export const TRON_TOKEN_LIST = [
  ['TLvDJcvKJDi3QuHgFbJC6SeTj3UacmtQU3', '888'],
  ['TVwXxvyYawS21PT1B7XZxBZCMbQZLUENoE', 'ATT'],
  ['1002000', 'BTT'],
  ['TNXjnk6kXmi76Lf6ba7x8iBsTPupHoTfyM', 'BLAZE'],
  ['1000322', 'TRUC'],
  ['1001313', 'CGIZA'],
  ['1001581', 'EHR'],
  ['TNjt5fShPVJ4YpsLuU4THuBbg58g2bZoLk', 'HORA'],
  ['TVQ6jYV5yTtRsKcD8aRc1a4Kei4V45ixLn', 'IGG'],
  ['TGbhcodQ1jRWB3ZywmfwsRTh4rwbiL2mzh', 'LVH'],
  ['TCMPhsTicQNPQweRXwajCznKLvZJE1KMS5', 'MLT'],
  ['1001943', 'POPPY'],
  ['1000001', 'SEED'],
  [RUX_ADDRESS, 'RUX'],
  ['TNisVGhbxrJiEHyYUMPxRzgytUtGM7vssZ', 'VCOIN'],
  ['TTUoJ8mXhyXxK1UdFnm5B5aLWKJa8NTkzj', 'TNX'],
  ['TNq5PbSssK5XfmSYU4Aox4XkgTdpDoEDiY', 'TNQ'],
  ['1000226', 'TERC'],
  ['TZGQJY1QbZuXJmMgDgoZVeG4mD1Ef6SdWU', 'UP'],
  ['TUL5yxRKeSWvceLZ3BSU5iNJcQmNxkWayh', 'vena'],
  ['1002524', 'VoteCN'],
  ['TLa2f6VPqDgRE67v1736s7bJ8Ray5wYjU7', 'WIN'],
  ['1', 'TRX'],
  [TETHER_TOKEN_ADDRESS, 'USDT'],
].map(([id, symbol]) => ({ id, symbol, name: symbol })) as readonly { id: string; symbol: string; name: string }[];
