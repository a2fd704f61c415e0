import type { OfficeParseResult } from './api.ts'
import type { OfficeRequest, OfficeResponse } from './messages.ts'
import { OfficeFiles } from './office-files.ts'

const files = new OfficeFiles()

addEventListener('message', async ({ data }: MessageEvent<OfficeRequest>) => {
  const { id, call, args } = data
  try {
    const answer = await (files[call] as (...args: readonly unknown[]) => Promise<unknown>)(...args)
    respond({ id, answer }, call === 'parse' ? (answer as OfficeParseResult | null) : null)
  } catch (error) {
    respond({ id, error: String(error) }, null)
  }
})

function respond(response: OfficeResponse, result: OfficeParseResult | null): void {
  postMessage(response, { transfer: result ? [result.payload.buffer] : [] })
}
