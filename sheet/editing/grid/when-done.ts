import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Message } from '../../model/workbook/message.ts'

/** Whether an edit was carried out. The person is told why one was refused. */
export async function whenDone(
  hot: GridInstance,
  edit: Promise<boolean> | undefined,
): Promise<boolean> {
  try {
    return (await edit) ?? false
  } catch (refusal) {
    if (refusal instanceof Error) throw refusal
    const { message } = refusal as { readonly message?: Message }
    if (message !== undefined) await hot.getUIBridge().onAlert(message)
    return false
  }
}
