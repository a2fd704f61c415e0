/*
 * Opens a text and a slides view, with buttons that edit them. Edits and decisions go through
 * `change`, which puts the inverse steps on a history shared by both views; `undo` takes the
 * latest entry and applies it to the view it came from. Both then refresh the count of open
 * suggestions.
 */
import { type EditorView, elt, type Step } from '../index.ts'
import { sampleSlides, sampleText } from './sample-documents.ts'

type Transform = EditorView['tr']

const find = <T extends HTMLElement>(selector: string): T => document.querySelector<T>(selector)!

const text = globalThis.Vellumra.createDocEngine({ place: find('#text'), doc: sampleText })
const slides = globalThis.PresentationViewer.createDocEngine({
  place: find('#slides'),
  doc: sampleSlides,
})

/** What undoes each change, in the order of its steps. */
const history: { readonly view: EditorView; readonly inverses: readonly Step[] }[] = []
const suggestBox = find<HTMLInputElement>('#suggest')

function change(view: EditorView, edit: (transform: Transform) => unknown): void {
  const transform = view.tr
  transform.setRevising(suggestBox.checked)
  edit(transform)
  const { steps, docs, commentStores } = transform
  // Each step is inverted with the document and comments at its own index, and steps without an
  // inverse drop out. The list is then reversed, so that steps 1, 2, 3 are undone as 3, 2, 1.
  const inverses = steps.flatMap((step, i) => step.invert(docs[i]!, commentStores[i]!) ?? [])
  if (inverses.length > 0) history.push({ view, inverses: inverses.reverse() })
  view.apply(transform)
  showSuggestions()
}

function undo(): void {
  const last = history.pop()
  if (!last) return
  const transform = last.view.tr
  // Inverses run with tracking off and bypass `change`, so an undo isn't recorded itself and the
  // next one goes further back.
  transform.setTracking(false)
  for (const step of last.inverses) transform.step(step)
  last.view.apply(transform)
  showSuggestions()
}

function decide(edit: (transform: Transform) => unknown): void {
  // Each view gets a history entry of its own if it has steps to invert, so one decision can take
  // two undos.
  for (const view of [text, slides]) change(view, edit)
}

function showSuggestions(): void {
  const stores = [text, slides].map(({ commentStore }) => commentStore.getAllCommentValues())
  const open = stores.flat().filter(({ isSuggestion, isOpened }) => isSuggestion && isOpened)
  find('#suggestions').textContent = `${open.length} open suggestions`
}

const edits: Readonly<Record<string, () => void>> = {
  'Delete the paragraph': () =>
    change(text, tr => tr.deleteNode(tr.doc.queryOffset('EditArea/Paragraph'))),
  'Add a column': () =>
    change(text, tr => tr.insertTableCol(tr.doc.queryOffset('EditArea/Table'), 1, 1)),
  'Delete the star': () =>
    change(slides, tr => tr.deleteFloating([tr.doc.queryOffset('Slide/ContentContainer/Box')])),
  'Accept all': () => decide(tr => tr.acceptAllSuggestions()),
  'Reject all': () => decide(tr => tr.rejectAllSuggestions()),
  Undo: undo,
}

for (const [name, edit] of Object.entries(edits)) {
  const button = elt('button', { type: 'button' }, name)
  button.addEventListener('click', edit)
  find('#edits').append(button)
}
