/*
 * Puts the code, message and error from the address's query as plain text into the page's elements
 * of those ids; without a query nothing changes.
 */
import { readResult } from './result-query.ts'

const result = readResult(location.search)
if (result) {
  const { code, message, error } = result
  // Without a text `show` still returns the element, so its class is set anyway.
  const messageElement = show('message', message)
  messageElement.classList.add(code ? 'has_logo_msg' : 'no_logo_msg')
  if (code) show('code', code).classList.add('no_logo_msg')
  if (error) show('error', error)
}

function show(id: string, text: string | undefined): HTMLElement {
  const element = document.getElementById(id) as HTMLElement
  if (text) {
    element.style.display = 'block'
    element.textContent = text
  }
  return element
}
