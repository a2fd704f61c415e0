import type { Message } from '../../model/workbook/message.ts'

/** Thrown where an edit can't be done. Without a reason there is nothing to tell, as where the person has said no. */
export class Refusal extends Error {
  readonly reason: Message | undefined

  constructor(reason?: Message) {
    super('The edit is refused.')
    this.reason = reason
  }
}

export function refuse(reason?: Message): never {
  throw new Refusal(reason)
}

/** Refuses, unless the condition holds. */
export function demand(condition: unknown, reason?: Message): asserts condition {
  if (!condition) refuse(reason)
}
