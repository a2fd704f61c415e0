import type { BrowserImage } from './browser-image.ts'
import type { Fitting } from './fit-picture.ts'

interface Asked {
  readonly fitting: Fitting
  readonly resolve: (part: BrowserImage | undefined) => void
}

/** Parts of large pictures. Each picture is unpacked once for all parts that are asked for meanwhile. */
export class PictureParts {
  /** By the picture's name, what is still to be drawn of it. Only pictures that are being drawn have a list. */
  readonly #asked = new Map<string, Asked[]>()

  /** Undefined where this system can't draw it. */
  partOf(
    name: string,
    fitting: Fitting,
    read: () => Promise<BrowserImage | undefined>,
  ): Promise<BrowserImage | undefined> {
    return new Promise(resolve => {
      const asked = this.#asked.get(name)
      if (asked) {
        asked.push({ fitting, resolve })
        return
      }
      const all = [{ fitting, resolve }]
      this.#asked.set(name, all)
      void this.#drawAll(name, all, read)
        .catch(error => console.warn("Parts of a picture can't be drawn.", error))
        .finally(() => {
          if (all.length === 0) return
          // The picture couldn't be read or drawn.
          this.#asked.delete(name)
          for (const { resolve } of all) resolve(undefined)
        })
    })
  }

  async #drawAll(
    name: string,
    asked: Asked[],
    read: () => Promise<BrowserImage | undefined>,
  ): Promise<void> {
    const image = await read()
    if (!image) return
    const { drawPart, unpackPicture } = await import('./fit-picture.ts')
    await unpackPicture(image, async bitmap => {
      for (let next = asked[0]; next; next = asked[0]) {
        next.resolve(await drawPart(bitmap, image.type, next.fitting))
        asked.shift()
      }
      // Closing the bitmap takes a moment: who asks from now on has the picture unpacked anew.
      this.#asked.delete(name)
    })
  }
}
