/** ms before each further try. Connections of phones mostly are back that soon. */
const usualPauses = [300, 1200]

/** ms before each further try for what nobody waits for: a lift or a tunnel takes longer. */
const latePauses = [...usualPauses, 3000, 5000, 10_000, 10_000, 30_000, 60_000, 120_000]

/** Asks again for what the network may have dropped. Rejects with the last failure. */
export const loadPatiently = <Part>(load: () => Promise<Part>): Promise<Part> =>
  tryAgain(load, usualPauses)

/** For parts that a document can be read without, such as the buttons below it. */
export const loadLatePart = <Part>(load: () => Promise<Part>): Promise<Part> =>
  tryAgain(load, latePauses)

async function tryAgain<Part>(load: () => Promise<Part>, pauses: readonly number[]): Promise<Part> {
  for (const pause of pauses) {
    try {
      return await load()
    } catch {
      await networkOrPause(pause)
    }
  }
  return load()
}

/** Ends early when the device finds its network again. */
function networkOrPause(milliseconds: number): Promise<void> {
  return new Promise(resolve => {
    const end = (): void => {
      clearTimeout(timer)
      removeEventListener('online', end)
      resolve()
    }
    const timer = setTimeout(end, milliseconds)
    addEventListener('online', end)
  })
}
