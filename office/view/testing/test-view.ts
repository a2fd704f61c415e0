import { onTestFinished } from 'vitest'
import { ReplaceStep } from '#office/editing/steps/replace-step.ts'
import { viewTransforms } from '#office/editing/transforms/view-transforms.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { paragraph, testDocument } from '#office/model/testing/test-schema.ts'
import { EditorView } from '../core/view/editor-view.ts'
import type { ViewListeners } from '../core/view/view-events.ts'
import type { ViewOptions } from '../core/view/view-options.ts'

/** A view of a small document on the page, which goes with the test. */
export function openView(options: ViewOptions = {}): EditorView {
  const doc = options.schema ? undefined : testDocument(paragraph('ab'))
  const place = document.createElement('div')
  document.body.append(place)
  // Also after a view that can't be opened
  onTestFinished(() => place.remove())
  const view = new EditorView({
    doc,
    mode: 'viewer',
    transforms: viewTransforms,
    place,
    ...options,
  })
  onTestFinished(() => view.destroy())
  return view
}

/** Puts a text in place of what stands between the positions. */
export function replaceText(view: EditorView, from: number, to: number, text: string): void {
  const { tr } = view
  view.apply(tr.step(insertion(view, from, to, text)))
}

export function insertion(view: EditorView, from: number, to: number, text: string): ReplaceStep {
  return new ReplaceStep(from, to, text ? Slice.from(view.schema.text(text)) : Slice.empty)
}

/** Notes the names of the events as they are raised. */
export function logEvents(view: EditorView, ...names: (keyof ViewListeners & string)[]): string[] {
  const log: string[] = []
  for (const name of names) view.addEventListener(name, () => log.push(name))
  return log
}
