/** For tests: until the browser has drawn anew, with all that waits for that, as observers of sizes do. */
export async function nextFrames(count = 2): Promise<void> {
  for (let frame = 0; frame < count; frame += 1) {
    await new Promise(requestAnimationFrame)
  }
}
