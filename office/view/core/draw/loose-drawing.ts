import type { RenderPassOptions } from '#office/model/rendering/render-pass-options.ts'
import type { HookedDrawing } from './hooked-drawing.ts'

/**
 * Options for drawing nodes by themselves, for a copy or a preview: their elements don't stand for a part of the document.
 * The plugins' hooks take part, then the caller's.
 */
export function looseDrawingOptions(
  hooks: HookedDrawing,
  keepContainer: (container: Element, element: Element) => void,
  options: RenderPassOptions = {},
): RenderPassOptions {
  const target = options.target === 'clipboard' ? 'clipboard' : 'general'
  return {
    document: hooks.pm.root,
    ...options,
    target,
    onChildContainer: (container, element) => {
      if (target === 'general') keepContainer(container, element)
      options.onChildContainer?.(container, element)
    },
    onRender: (node, element, pos, offset, pass) => {
      const rendered = hooks.hookRender(element, node, pass, pos)
      return options.onRender?.(node, rendered, pos, offset, pass) ?? rendered
    },
    onAfterRender: (node, element, pos, offset, pass) => {
      hooks.hookAfterRender(node, element, pass, pos)
      return options.onAfterRender?.(node, element, pos, offset, pass) ?? element
    },
    onAfterChildRender: (node, element, pos, offset, pass) => {
      hooks.hookAfterChildRender(node, element, pass, pos)
      options.onAfterChildRender?.(node, element, pos, offset, pass)
    },
    onMarkRender: (mark, element, pass) => {
      hooks.hookMarkRender(element, mark, pass)
      options.onMarkRender?.(mark, element, pass)
    },
  }
}
