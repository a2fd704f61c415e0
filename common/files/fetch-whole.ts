import { loadPatiently } from '../waiting/load-patiently.ts'

/**
 * What `read` takes of an OK response; null when there is none. An answer that breaks off is asked for again: mobile
 * networks do that.
 */
export async function fetchWhole<Content>(
  url: string,
  options: RequestInit,
  read: (response: Response) => Promise<Content>,
): Promise<Content | null> {
  try {
    return await loadPatiently(async () => {
      if (options.signal?.aborted) return null
      const response = await fetch(url, options).catch(() => null)
      return response?.ok ? read(response) : null
    })
  } catch {
    return null
  }
}
