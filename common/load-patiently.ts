import { sleep } from './sleep.ts'

/** ms before each further try. Connections of phones mostly are back that soon. */
const pauses = [300, 1200]

/** Asks again for what the network may have dropped. Rejects with the last failure. */
export async function loadPatiently<Part>(load: () => Promise<Part>): Promise<Part> {
  for (const pause of pauses) {
    try {
      return await load()
    } catch {
      await sleep(pause)
    }
  }
  return load()
}
