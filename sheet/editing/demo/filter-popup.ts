import type { Bound } from '../../index.ts'

interface Item {
  readonly text: string
  readonly isTicked: boolean
}

/** Stands below a filter button until something else is pressed. */
export class FilterPopup {
  readonly #element = document.createElement('div')

  constructor() {
    this.#element.className = 'filter-menu'
    // One that closes by itself would do so with the click that opens it.
    this.#element.popover = 'manual'
    document.body.append(this.#element)
    document.addEventListener('pointerdown', ({ target }) => {
      if (!this.#element.contains(target as Node)) this.#element.hidePopover()
    })
  }

  show({ x, y, width, height }: Bound, lists: readonly HTMLElement[]): void {
    this.#element.replaceChildren(...lists)
    Object.assign(this.#element.style, { left: `${x + width}px`, top: `${y + height}px` })
    this.#element.showPopover()
  }
}

/** A box to tick for each item. Each tick tells which ones are ticked now. */
export function createTickList(
  title: string,
  items: readonly Item[],
  onChange: (ticked: string[]) => void,
): HTMLElement {
  const list = document.createElement('fieldset')
  const legend = document.createElement('legend')
  legend.textContent = title
  const boxes = items.map(({ text, isTicked }) => {
    const box = document.createElement('input')
    Object.assign(box, { type: 'checkbox', value: text, checked: isTicked })
    return box
  })
  const labels = boxes.map(box => {
    const label = document.createElement('label')
    label.append(box, box.value)
    return label
  })
  list.append(legend, ...labels)
  list.addEventListener('change', () => {
    onChange(boxes.filter(box => box.checked).map(box => box.value))
  })
  return list
}
