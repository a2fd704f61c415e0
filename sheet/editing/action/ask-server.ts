import type { CommandRecord } from '../commands/command-record.ts'
import { RPCAction } from '../undo/workbook-actions.ts'
import type { Transport } from './action-options.ts'

/** What the server answers to a request, which goes the way of all commands */
export function askServer<Answer>(transport: Transport, request: CommandRecord): Promise<Answer> {
  return new Promise<Answer>((resolve, reject) => {
    const callback = (_: unknown, isDone: boolean, answer: unknown) => {
      if (isDone && answer) resolve(answer as Answer)
      else reject(new Error('The server has refused.'))
    }
    void transport
      .reserveLocalCommand(async () => ({ action: new RPCAction(request), callback }))
      .catch(reject)
  })
}
