/** A sheet without some of its features is better than none. `name` says which. */
export async function loadOrMiss<Part>(
  name: string,
  load: () => Promise<Part>,
): Promise<Part | undefined> {
  try {
    return await load()
  } catch (error) {
    console.error(
      `The workbook is shown without something that couldn't be loaded: ${name}.`,
      error,
    )
    return undefined
  }
}
