/** Which sites the browser warns of, and which it never shows. */
import { isListed } from '../base/addresses';

export interface RiskLists {
  highRiskUrls?: readonly string[];
  blockedUrls?: readonly string[];
  /** Sites on which the user goes on in spite of the warning. It saves no site from being blocked. */
  ignored?: readonly string[];
}

export const riskOf = (url: string, { highRiskUrls, blockedUrls, ignored }: RiskLists) => ({
  hasRisk: isListed(highRiskUrls, url) && !isListed(ignored, url),
  hasBlocked: isListed(blockedUrls, url),
});
