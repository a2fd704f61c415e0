/** What an operation settles to; null when it fails or has no answer. */
export async function orNull<Result>(
  start: () => Result | Promise<Result>,
): Promise<NonNullable<Result> | null> {
  try {
    return (await start()) ?? null
  } catch {
    return null
  }
}
