/** Whether an edit was carried out. One that was refused has told the person why. */
export async function whenDone(edit: Promise<boolean> | undefined): Promise<boolean> {
  try {
    return (await edit) ?? false
  } catch (refusal) {
    if (refusal instanceof Error) throw refusal
    return false
  }
}
