import { readDataUrl } from '#common/pictures/data-address.ts'
import type { Size } from '#common/size.ts'
import type { BuiltDocument } from '../../container/built-document.ts'
import { imageSize } from '../../images/image-size.ts'
import type { ArchivePart } from '../web-archive.ts'

export interface PagePicture extends Partial<Size> {
  /** by which the text refers to it */
  readonly id: string
}

/** Files of an archive among which pictures are looked for: each address is compared with all. */
const mostParts = 2000

/** The pictures that a web page brings along: in its text, or in the archive that it was saved in. */
export class PagePictures {
  readonly #file: BuiltDocument
  readonly #parts: readonly ArchivePart[]
  readonly #known = new Map<string, PagePicture | undefined>()

  constructor(file: BuiltDocument, parts: readonly ArchivePart[]) {
    this.#file = file
    this.#parts = parts.slice(0, mostParts)
  }

  find(address: string): PagePicture | undefined {
    if (!this.#known.has(address)) this.#known.set(address, this.#add(address))
    return this.#known.get(address)
  }

  #add(address: string): PagePicture | undefined {
    const data = readDataUrl(address)
    const part = data ? undefined : this.#partAt(address)
    const bytes = data?.bytes ?? part?.readBytes()
    if (!bytes) return undefined
    const type = data?.type ?? part?.type ?? ''
    const [, extension = 'png'] = /^image\/(?:x-)?([a-z]+)/.exec(type) ?? []
    const target = `word/media/page${this.#known.size + 1}.${extension}`
    this.#file.add(target, bytes)
    const id = this.#file.relate(this.#file.mainPart, { type: 'image', target, external: false })
    return { id, ...imageSize(bytes) }
  }

  /** Pages name the file alone, or its place beside them; archives the whole address. */
  #partAt(address: string): ArchivePart | undefined {
    const name = address.replace(/^cid:/i, '')
    if (name === '') return undefined
    const isAt = ({ location, id }: ArchivePart) =>
      id === name || location === name || location.endsWith(`/${name}`)
    return this.#parts.find(isAt)
  }
}
