import { mostCopied } from '#common/copying/most-copied.ts'
import { flattenPicture } from './flat-picture.ts'

type Answer = string | null | undefined
type Request = (fileId: string) => Answer | Promise<Answer>

/**
 * The addresses of pictures that may be copied next. The clipboard takes what it gets while the event of a copy lasts,
 * so they have to be there before.
 */
export class CopiedPictures {
  /** by file id; empty for what can't be had or is too much */
  #urls = new Map<string, string>()

  constructor(private readonly request: Request) {}

  find(fileId: string): string | undefined {
    return this.#urls.get(fileId)
  }

  /** Gets the addresses of these pictures and forgets all others. Null if they are there already, else what to wait for. */
  prepare(fileIds: readonly string[]): Promise<void> | null {
    const wanted = [...new Set(fileIds)]
    const known = this.#urls
    this.#urls = new Map(wanted.flatMap(id => (known.has(id) ? [[id, known.get(id)!]] : [])))
    return this.#urls.size < wanted.length ? this.#ask(wanted, this.#urls) : null
  }

  /** One after the other: all at once might be too much for the memory. */
  async #ask(fileIds: readonly string[], urls: Map<string, string>): Promise<void> {
    let letters = 0
    for (const id of fileIds) {
      const url = urls.get(id) ?? (letters < mostCopied.pictures ? await this.#load(id) : '')
      // Something else is to be copied by now.
      if (urls !== this.#urls) return
      letters += url?.length ?? 0
      urls.set(id, url && letters <= mostCopied.pictures ? url : '')
    }
  }

  async #load(fileId: string): Promise<Answer> {
    const url = await this.request(fileId)
    // Where it is pasted, a picture may show that this browser can't draw.
    return url && flattenPicture(url).catch(() => url)
  }
}
