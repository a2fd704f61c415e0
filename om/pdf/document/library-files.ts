import { loadPatiently } from '#common/waiting/load-patiently.ts'

/** Where the library's files are, by the names that it has for their kinds. */
interface Folders {
  readonly cMapUrl: string
  readonly standardFontDataUrl: string
  readonly wasmUrl: string
}

interface FileRequest {
  readonly kind: keyof Folders
  readonly filename: string
}

/**
 * Makes the class that fetches what the library needs for some documents alone. `onMissing` hears of a character
 * map that can't be had: pages without it would pass for empty ones. Fonts and decoders have others in their place.
 */
export function createLibraryFiles(onMissing: () => void) {
  return class LibraryFiles {
    readonly #folders: Folders

    constructor(folders: Folders) {
      this.#folders = folders
    }

    async fetch({ kind, filename }: FileRequest): Promise<Uint8Array> {
      try {
        return await loadPatiently(() => fetchBytes(this.#folders[kind] + filename))
      } catch (error) {
        console.error(`The PDF file needs "${filename}", which can't be loaded.`, error)
        if (kind === 'cMapUrl') onMissing()
        throw error
      }
    }
  }
}

async function fetchBytes(url: string): Promise<Uint8Array> {
  const response = await fetch(url)
  if (!response.ok) throw new Error(`${url} was answered with ${response.status}.`)
  return new Uint8Array(await response.arrayBuffer())
}
