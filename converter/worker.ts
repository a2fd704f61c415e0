import type { OfficeParseResult } from './api.ts'
import type { OfficeMessage, OfficeRequest } from './messages.ts'
import { OfficeFiles } from './office-files.ts'

/** ms */
const reportInterval = 2000

const files = new OfficeFiles(reportWork)
let openCalls = 0
/** Runs while calls wait for something to load; reading itself reports on its way. */
let reports: ReturnType<typeof setInterval> | undefined

addEventListener('message', async ({ data }: MessageEvent<OfficeRequest>) => {
  const { id, call, args } = data
  openCalls += 1
  reports ??= setInterval(reportWork, reportInterval)
  try {
    const answer = await (files[call] as (...args: readonly unknown[]) => Promise<unknown>)(...args)
    respond({ id, answer }, call === 'parse' ? (answer as OfficeParseResult | null) : null)
  } catch (error) {
    respond({ id, error: String(error) }, null)
  }
  openCalls -= 1
  if (openCalls > 0) return
  clearInterval(reports)
  reports = undefined
})

function reportWork(): void {
  postMessage('working' satisfies OfficeMessage)
}

function respond(response: OfficeMessage, result: OfficeParseResult | null): void {
  postMessage(response, { transfer: result ? [result.payload.buffer] : [] })
}
