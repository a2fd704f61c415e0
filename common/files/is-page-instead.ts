import { formatOfEnding } from './office-endings.ts'

/** Bytes that are looked through for a password field */
const looked = 500_000

/**
 * Whether a server has sent a page of its own instead of a file, such as one to sign in. `ending` is that of the file's name:
 * some programs do write web pages, and name them like older office files.
 */
export async function isPageInstead(sent: Blob, ending: string): Promise<boolean> {
  if (!/^text\/html\b/i.test(sent.type)) return false
  const text = await sent.slice(0, looked).text()
  if (!/^\s*<(?:!doctype html|html)\b/i.test(text)) return false
  const isOlder = formatOfEnding(ending)?.format === 'older'
  return !isOlder || /<input\b[^<>]*\btype=["']?password\b/i.test(text)
}
