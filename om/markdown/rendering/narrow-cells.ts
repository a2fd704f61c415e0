/**
 * Letters between which browsers end lines anywhere: on phones, columns of them would be as narrow as one. Few words
 * have more than four.
 */
const letters = /[\u3005-\u30ff\u3400-\u9fff\uac00-\ud7af\uf900-\ufaff]{2,4}/g

/** Characters of a cell that are looked at: enough to tell how long its words are */
const sampleLength = 200

/** Has the columns of East Asian tables keep room for a word, as those of other scripts do. */
export function widenNarrowCell(element: Element): void {
  if (!(element instanceof HTMLTableCellElement) || element.style.minWidth) return
  const words = element.textContent.slice(0, sampleLength).match(letters)
  if (!words) return
  const longest = Math.max(...words.map(word => word.length))
  element.style.minWidth = `${longest}em`
}
