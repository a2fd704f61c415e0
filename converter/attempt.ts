/** What `read` gives, or undefined when that part of the file is broken: the text counts more than its ornaments. */
export function attempt<T>(what: string, read: () => T): T | undefined {
  try {
    return read()
  } catch (error) {
    return tellUnread(what, error)
  }
}

/** Like `attempt`, for the top of a file. Without it, the whole comes all the same. */
export async function attemptTop<T>(read: () => Promise<T>): Promise<T | undefined> {
  try {
    return await read()
  } catch (error) {
    return tellUnread('The top', error)
  }
}

/** For each file: a damaged one may have thousands of bad parts, and logging takes longer than reading them. */
const mostWarnings = 100
let warnings = 0

/** To be called before a file is read: the count is for one file. */
export function startWarnings(): void {
  warnings = 0
}

export function tellUnread(what: string, error: unknown): undefined {
  if (++warnings <= mostWarnings) console.warn(`${what} can't be read.`, error)
}
