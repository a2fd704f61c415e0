/** What an operation settles to. Null when it has no answer, or fails, which the console then says. */
export async function orNull<Result>(
  doing: string,
  start: () => Result | Promise<Result>,
): Promise<NonNullable<Result> | null> {
  try {
    return (await start()) ?? null
  } catch (error) {
    console.error(`${doing} failed.`, error)
    return null
  }
}
