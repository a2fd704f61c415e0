import type { DecoratorPageType } from '#office/schema/containers/page-decorate.ts'

/** Pages with the numbers 2, 4, … are the even ones. */
export function pageTypeOf(index: number): DecoratorPageType {
  if (index === 0) return 'cover'
  return index % 2 === 1 ? 'even' : 'normal'
}

export function findFirstPage(type: DecoratorPageType): number {
  return { cover: 0, even: 1, normal: 2 }[type]
}
