import type { SvgElement } from './svg-element.ts'

/** The same drawing with solid lines, which take browsers far less time. */
export function withoutDashes(element: SvgElement): SvgElement {
  const solid = (values: ReadonlyMap<string, string>) =>
    new Map([...values].filter(([name]) => name !== 'stroke-dasharray'))
  return {
    ...element,
    attributes: solid(element.attributes),
    style: solid(element.style),
    children: element.children.map(child =>
      typeof child === 'string' ? child : withoutDashes(child),
    ),
  }
}
