/** What the console asks of `seo-analyzer`: five texts, empty where there is nothing to say. */
export interface SeoAnalyzerRequest {
  url: string
  /** The page's text, or what else is to be judged, in words and data. */
  content: string
  /** A page, or the name of what is asked. */
  pageSlug: string
  keywords: string
  competitors: string
}

/** Every member may be missing. */
export interface SeoAnalyzerReply {
  /** Of 100. */
  score?: number
  analysis?: string | SeoFindings
  recommendations?: SeoRecommendations
  /** The figures come from fixed rules; no outside service was asked. */
  by_rules?: true
}

interface SeoFindings {
  issues?: string[]
  suggestions?: string[]
  content_recommendations?: string[]
  [other: string]: unknown
}

export interface SeoRecommendations {
  title?: string
  description?: string
  h1?: string
  /** Separated by commas. */
  keywords?: string
  schema?: object
  [other: string]: unknown
}

export const splitKeywords = (keywords: string) =>
  keywords
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean)
