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
  readonly body: ReadableStream<Uint8Array>
  /** Ends all requests for the file. Aborted with a reason when a part of it can't be had. */
  readonly closing: AbortController
}

/** Bytes. A smaller file is as soon there as any part of it. */
const smallestLargeFile = 128 * 1024

/** Asks for the file, which can so be on its way while the library still loads. */
export async function requestFile(
  source: string | Blob,
  disableRange: boolean,
  closing: AbortController,
): Promise<PdfSource> {
  if (source instanceof Blob) return { data: new Uint8Array(await source.arrayBuffer()) }
  const url = new URL(source, document.baseURI).href
  if (!/^https?:/.test(url)) return { url }

  const response = await requestBytes(url, closing.signal)
  const { body, headers } = response
  const length = Number(headers.get('Content-Length'))
  const hasParts =
    !disableRange &&
    headers.get('Accept-Ranges') === 'bytes' &&
    (headers.get('Content-Encoding') ?? 'identity') === 'identity'
  if (body && hasParts && length > smallestLargeFile) return { url, length, body, closing }
  return { data: new Uint8Array(await response.arrayBuffer()) }
}

/** The server's answer that it doesn't give the file, which a further request won't change. */
export class Refusal extends Error {}

/** Fails with a `Refusal`, or as `fetch` does when there is no connection. */
export async function requestBytes(
  url: string,
  signal: AbortSignal,
  headers: Readonly<Record<string, string>> = {},
): Promise<Response> {
  const response = await fetch(url, {
    signal,
    headers: { 'Cache-Control': 'max-age=0', ...headers },
  })
  if (response.ok) return response
  throw new Refusal(`The server answers with status ${response.status}.`)
}
