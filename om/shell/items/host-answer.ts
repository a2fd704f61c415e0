import { fetchWhole } from '#common/files/fetch-whole.ts'
import { useConfigStore } from '../stores/config.ts'
import type { Maybe, RequesterAnswer, UrlRequest } from '../types/item-config.ts'

/** What the host gave for content, with its URL adapted. True: it has done what was asked itself. */
export type HandledAnswer = UrlRequest | Blob | true

/** Every URL of the host passes through its URL adapter before it is used. */
export function handleUrl(answer: Maybe<RequesterAnswer>): HandledAnswer | null {
  if (!answer) return null
  if (typeof answer !== 'string' && !isUrlRequest(answer)) return answer
  const [url, ...options] = typeof answer === 'string' ? [answer] : answer
  // An empty address is none: it would lead to the viewer's own page.
  const adapted = url && useConfigStore().urlAdapter(url)
  return adapted ? [adapted, ...options] : null
}

export function isUrlRequest(answer: unknown): answer is UrlRequest {
  return Array.isArray(answer)
}

/**
 * Has the content saved or opened; fetch options play no part there. Gives whether that is done, by
 * whomever.
 */
export async function deliverAnswer(
  answer: HandledAnswer | null,
  deliver: (content: Blob | string) => Promise<boolean>,
): Promise<boolean> {
  if (answer === null || answer === true) return answer === true
  return deliver(isUrlRequest(answer) ? answer[0] : answer)
}

/** The body of an OK response; null for everything else. */
export async function fetchContent(url: string, options: RequestInit): Promise<Blob | null> {
  if (!url) return null
  const cache = options.cache ?? 'no-cache'
  return fetchWhole(url, { ...options, cache }, response => response.blob())
}
