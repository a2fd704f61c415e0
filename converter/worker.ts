import '#common/compatibility.ts'
import type { ShowTop } from './api.ts'
import type { OfficeMessage, OfficeRequest } from './messages.ts'
import { OfficeFiles } from './office-files.ts'

/** ms */
const reportInterval = 2000

const files = new OfficeFiles(reportWork)
let openCalls = 0
/** Runs while calls wait for something to load; reading itself reports on its way. */
let reports: ReturnType<typeof setInterval> | undefined

// The page names a worker after the ending of its first file. Browsers hold back the first messages until the page
// has time, and it is busy then with starting the engine.
if (self.name) {
  files.prepare(self.name).catch(() => {
    // Reading the file asks for the same, and tells of a failure.
  })
}

addEventListener('message', async ({ data }: MessageEvent<OfficeRequest>) => {
  const { id, call, args } = data
  openCalls += 1
  reports ??= setInterval(reportWork, reportInterval)
  try {
    const showTop: ShowTop = (top, kind, storage, pictures) =>
      respond({ id, top, kind, storage, pictures })
    const method = files[call] as (...args: readonly unknown[]) => Promise<unknown>
    // A function can't be sent. Of the arguments of `parse`, the page sends all those before it.
    respond({
      id,
      answer: await method.call(files, ...args, ...(call === 'parse' ? [showTop] : [])),
    })
  } catch (error) {
    respond({ id, error: String(error) })
  }
  openCalls -= 1
  if (openCalls > 0) return
  clearInterval(reports)
  reports = undefined
})

function reportWork(): void {
  respond('working')
}

function respond(message: OfficeMessage): void {
  postMessage(message)
}
