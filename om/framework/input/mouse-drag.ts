/**
 * Reports drags with the primary button that begin on `element`. A start that answers false leaves
 * the press alone. `data` starts empty and is shared by the events of one drag. Gives a function
 * that unbinds, ending a running drag first.
 */
export function bindMouseDrag<Data extends object>(
  element: HTMLElement,
  start: (event: MouseEvent, data: Partial<Data>) => unknown,
  move: (event: MouseEvent, data: Partial<Data>) => void,
  end: (event: MouseEvent, data: Partial<Data>) => void,
): () => void {
  const { defaultView: view } = element.ownerDocument
  let data: Partial<Data> | null = null

  const onMove = (event: MouseEvent): void => {
    if (data) move(event, data)
  }
  const onEnd = (event: MouseEvent): void => {
    if (!data) return
    const ended = data
    data = null
    view?.removeEventListener('mousemove', onMove)
    view?.removeEventListener('mouseup', onEnd)
    end(event, ended)
  }
  const onDown = (event: MouseEvent): void => {
    // The release happened outside the window.
    if (data) {
      onEnd(event)
      event.preventDefault()
      return
    }
    if (event.button !== 0) return
    const started: Partial<Data> = {}
    if (start(event, started) === false) return
    data = started
    event.preventDefault()
    view?.addEventListener('mousemove', onMove)
    view?.addEventListener('mouseup', onEnd)
  }

  element.addEventListener('mousedown', onDown)
  return () => {
    onEnd(new MouseEvent('mouseup'))
    element.removeEventListener('mousedown', onDown)
  }
}
