/** What the wallet reads of a document of the headless CMS. */

/** One paragraph of a structured text. */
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
