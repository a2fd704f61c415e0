/** Resolves after this time; 0 waits for one turn of the event loop. */
export function sleep(milliseconds: number): Promise<void> {
  return new Promise(resolve => setTimeout(resolve, milliseconds))
}
