/** The parts of a CMS document that the wallet uses. */

/** A paragraph of a formatted text. */
export interface TextBlock {
  text: string;
}

export interface CmsDocument {
  type: string;
  data?: Record<string, unknown>;
}

export interface CmsAnswer {
  results: CmsDocument[];
  next_page?: string | null;
}
