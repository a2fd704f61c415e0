import { onTestFinished } from 'vitest'
import { page } from 'vitest/browser'

/** For tests: gives the page another size until the test ends. */
export async function resizePage(width: number, height: number): Promise<void> {
  // The size that vite.config.mjs gives every page of tests
  onTestFinished(() => page.viewport(1000, 800))
  await page.viewport(width, height)
}
