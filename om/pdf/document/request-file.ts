import { loadPatiently } from '#common/waiting/load-patiently.ts'
import { findRightExtension } from '#om/framework/recognise-file.ts'
import type { FoundContent } from '#om/shell/types/item-config.ts'

/** A file in the form in which the library takes it in. */
export type PdfSource =
  /** for the library to load, from an address that `fetch` doesn't take */
  | { readonly url: string }
  /** the whole file, which the library takes away */
  | { readonly data: Uint8Array }
  | LargeFile

/** A file that is still on its way. Parts of it can be asked for out of turn. */
export interface LargeFile {
  readonly url: string
  /** bytes */
  readonly length: number
  /** the first bytes */
  readonly start: Uint8Array
  readonly rest: ReadableStreamDefaultReader<Uint8Array>
  /** Ends all requests for the file. Aborted with a reason when a part of it can't be had. */
  readonly closing: AbortController
}

/** Bytes. A smaller file is as soon there as any part of it. */
const smallestLargeFile = 128 * 1024

/**
 * Asks for the file, so that it is on its way while the library still loads. If it turns out to be no PDF, gives what it
 * is instead.
 */
export async function requestFile(
  source: string | Blob,
  disableRange: boolean,
  closing: AbortController,
): Promise<PdfSource | FoundContent> {
  if (source instanceof Blob) return lookInto(await source.arrayBuffer())
  const url = new URL(source, document.baseURI).href
  if (!/^(?:https?|blob|data):/.test(url)) return { url }

  const response = await requestBytes(url, closing.signal)
  const { body, headers } = response
  const length = Number(headers.get('Content-Length'))
  const hasParts =
    !disableRange &&
    headers.get('Accept-Ranges') === 'bytes' &&
    (headers.get('Content-Encoding') ?? 'identity') === 'identity'
  if (!body || !hasParts || length <= smallestLargeFile)
    return lookInto(await readWhole(response, url, closing.signal))

  const reader = body.getReader()
  const { value: start = new Uint8Array() } = await reader.read()
  const extension = findRightExtension(start, 'pdf')
  if (extension === undefined) return { url, length, start, rest: reader, closing }
  const parts = [start]
  for (let part = await reader.read(); !part.done; part = await reader.read())
    parts.push(part.value)
  return { extension, content: new Blob(parts) }
}

/** Asks again for an answer that breaks off. */
async function readWhole(
  response: Response,
  url: string,
  signal: AbortSignal,
): Promise<ArrayBuffer> {
  try {
    return await response.arrayBuffer()
  } catch {
    signal.throwIfAborted()
    return loadPatiently(async () => (await requestBytes(url, signal)).arrayBuffer())
  }
}

function lookInto(file: ArrayBuffer): PdfSource | FoundContent {
  const data = new Uint8Array(file)
  const extension = findRightExtension(data, 'pdf')
  return extension === undefined ? { data } : { extension, content: new Blob([file]) }
}

/** The server's answer that it doesn't give the file, which a further request won't change. */
export class Refusal extends Error {}

/** Fails with a `Refusal`, or as `fetch` does when there is no connection. */
export async function requestBytes(
  url: string,
  signal: AbortSignal,
  headers: Readonly<Record<string, string>> = {},
): Promise<Response> {
  // The browser asks for a fresh file by itself. A header for that would need the leave of servers elsewhere.
  const response = await fetch(url, { signal, cache: 'no-cache', headers })
  if (response.ok) return response
  throw new Refusal(`The server answers with status ${response.status}.`)
}
