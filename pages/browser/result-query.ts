export interface SignInResult {
  readonly code?: string
  readonly message?: string
  readonly error?: string
}

/**
 * Reads the values of an address's query part ("?code=…&message=…"). The server escapes them twice;
 * a "+" stays a plus sign, and a value ends at a second "=". Undefined when there is no query.
 */
export function readResult(query: string): SignInResult | undefined {
  if (query.length <= 1) return undefined
  const values = new Map<string, string | undefined>()
  for (const pair of query.slice(1).split('&')) {
    const [key = '', value] = pair.split('=')
    values.set(unescapeTwice(key), value === undefined ? undefined : unescapeTwice(value))
  }
  const present = (key: string) => values.get(key) || undefined
  return { code: present('code'), message: present('message'), error: present('error') }
}

/** A text that isn't escaped twice stays as far as it could be decoded: half a message beats none. */
function unescapeTwice(text: string): string {
  try {
    return decodeURIComponent(decodeOnce(text))
  } catch {
    return decodeOnce(text)
  }
}

function decodeOnce(text: string): string {
  try {
    return decodeURI(text)
  } catch {
    return text
  }
}
