/** What `read` gives, or undefined when that part of the file is broken: the text counts more than its ornaments. */
export function attempt<T>(what: string, read: () => T): T | undefined {
  try {
    return read()
  } catch (error) {
    return warn(what, error)
  }
}

/** Like `attempt`, for the top of a file. Without it, the whole comes all the same. */
export async function attemptTop<T>(read: () => Promise<T>): Promise<T | undefined> {
  try {
    return await read()
  } catch (error) {
    return warn('The top', error)
  }
}

function warn(what: string, error: unknown): undefined {
  console.warn(`${what} can't be read.`, error)
}
