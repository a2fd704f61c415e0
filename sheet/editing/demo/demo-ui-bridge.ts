/*
 * Connects the sheet's messages, questions and texts to the demo page. Codes are turned back into
 * their names for display, and pivot table texts come from a small table of strings.
 */
import { Message, UIBridge } from '../../index.ts'

const texts: Readonly<Record<string, string>> = {
  axis_row: 'Rows',
  axis_col: 'Columns',
  axis_data: 'Values',
  empty_pivot_table_message: 'This table has<br/>no fields yet',
  show_detail_title_prefix: 'Details',
}

/**
 * Searches `Message` by value. Undefined matches none and gives '', which is how `tell(undefined)`
 * clears the line.
 */
const nameOf = (code: Message | undefined) =>
  Object.entries(Message).find(([, value]) => value === code)?.[0] ?? ''

/** Shows the names of messages instead of texts, and asks by the browser's own dialog. */
export class DemoUIBridge extends UIBridge {
  /**
   * Looked up when the bridge is made, so the element has to be on the page by then.
   */
  readonly #output = document.querySelector('#message')!

  tell(code: Message | undefined): void {
    this.#output.textContent = nameOf(code)
  }

  getUserInfo() {
    return { uid: 1, gids: [], canOrganize: true }
  }

  override async onAlert(code: Message): Promise<void> {
    this.tell(code)
  }

  override async onConfirm(code: Message): Promise<boolean> {
    return window.confirm(nameOf(code))
  }

  override getString(section: string, key: string): string {
    return section === 'pivot_table' ? (texts[key] ?? '') : ''
  }

  onMessage(code: Message): void {
    this.tell(code)
  }
}
