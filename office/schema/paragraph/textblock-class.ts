import type { TextblockType } from '#office/model/schema/block-types.ts'
import type { TypeClass } from '../type-class.ts'

/** A class of text blocks that a group of attributes can be added to. */
export type TextblockClass<T extends TextblockType = TextblockType> = TypeClass<T>

/** Whether all nodes of the class have the flag. */
export function hasFlag({ prototype }: TypeClass, flag: string): boolean {
  return Reflect.get(prototype, flag) === true
}
