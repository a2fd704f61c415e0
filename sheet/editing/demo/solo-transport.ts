import type { Transport } from '../../index.ts'

/** Answers in place of a server, which would know the ids and titles of all sheets. */
export class SoloTransport implements Transport {
  #sheetCount = 0

  async reserveLocalCommand(
    task: Parameters<Transport['reserveLocalCommand']>[0],
  ): Promise<unknown> {
    const { action, callback } = await task()
    if (!callback) return action
    const request = action?.toData() as { titleTpl?: string; title?: string; pos?: number }
    this.#sheetCount += 1
    const title = request.titleTpl ?? request.title ?? 'Sheet'
    const id = `sh_new${this.#sheetCount}`
    callback(null, true, { id, pos: request.pos, title: `${title} ${this.#sheetCount}` })
    return action
  }
}
