/** Decides which sites the browser warns of and which it never shows. */
import { isListed } from '../base/urls';

export interface RiskLists {
  highRiskUrls?: readonly string[];
  blockedUrls?: readonly string[];
  /** Sites that the user has opened in spite of the warning. Has no effect on blocked sites. */
  ignored?: readonly string[];
}

export const riskOf = (url: string, { highRiskUrls, blockedUrls, ignored }: RiskLists) => ({
  hasRisk: isListed(highRiskUrls, url) && !isListed(ignored, url),
  hasBlocked: isListed(blockedUrls, url),
});
