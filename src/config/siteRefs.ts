/**
 * Referral codes that the wallet's browser adds to the URLs of partner sites. A code such as "r=pelora" becomes a query
 * parameter; a "?" before it makes no difference. A code without "=" replaces the URL's path.
 */
export const SITE_REFS: readonly { ref: string; url: string }[] = [
  { ref: 'r=pelora', url: 'https://dice.example' },
  { ref: '?r=pelora', url: 'https://harvest.example' },
  { ref: 'r=zel', url: 'https://lottery.example' },
  { ref: 'r=TV5kjP2vjeQ1QYSe4JuHdoHxjo7knVFeg9', url: 'https://vault.example' },
  { ref: 'r=pelorawallet', url: 'https://arena.example' },
  { ref: '?r=pelora-app', url: 'https://cards.example' },
  { ref: 'ref=pelora', url: 'https://swapper.example' },
  { ref: '?ref=pelora', url: 'https://garden.example' },
  { ref: 'ref=TV5kjP2vjeQ1QYSe4JuHdoHxjo7knVFeg9', url: 'https://bank.example' },
  { ref: 'ref=pelorawallet', url: 'https://racing.example' },
  { ref: 'ref=1042', url: 'https://poker.example' },
  { ref: '?ref=zel', url: 'https://museum.example' },
  { ref: 'ref=PELORA', url: 'https://exchange.example' },
  { ref: 'ref=pelora_app', url: 'https://names.example' },
  { ref: 'from=pelora', url: 'https://lending.example' },
  { ref: 'from=TV5kjP2vjeQ1QYSe4JuHdoHxjo7knVFeg9', url: 'https://mining.example' },
  { ref: 'invite=PELORA', url: 'https://quest.example' },
  { ref: '?invite=pelora', url: 'https://islands.example' },
  { ref: 'refid=20177', url: 'https://futures.example' },
  { ref: 'code=PELORA', url: 'https://savings.example' },
  { ref: 'f_r=pelora', url: 'https://collectibles.example' },
  { ref: '/r/pelora', url: 'https://portal.example' },
  { ref: 'pelora', url: 'https://market.example' },
];
