/*
 * Tests the base of node and mark types through one small subclass: which names it answers to, how
 * filters are built, and which attribute records are shared.
 */
import { expect, it } from 'vitest'
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { KindName } from './kinds.ts'
import type { Schema } from './schema.ts'
import { TypeBase, type TypeChecker } from './type-base.ts'

class Cell extends TypeBase {
  static getSelfPropertyName() {
    return 'Selectable'
  }
  get isBlock() {
    return true
  }
  get isLeaf() {
    return false
  }
  /**
   * The getter below builds a new record on each read. Listing "attrs" here is what makes
   * `cell.attrs` the same object every time.
   */
  override getFreezeList() {
    return ['attrs']
  }
  override get attrs() {
    return { span: new AttrSpec({ default: 1, empty_value: 2 }) }
  }
}

declare module './kinds.ts' {
  interface Kinds {
    readonly cell: 'Selectable'
  }
}

/**
 * An empty object is enough as the schema, since nothing tested here reads from it.
 */
const cell = new Cell('table_cell', {} as Schema)

it('answers to its name, its true flags and the names of its classes', () => {
  const answered = ['table_cell', 'Block', 'isBlock', 'Selectable', 'isSelectable']
  // "Leaf" is refused because its flag is false, and "constructor" because being a property isn't
  // enough.
  const names = [...answered, 'Leaf', 'isLeaf', 'constructor']
  expect(names.filter(name => cell.is(name as KindName))).toEqual(answered)
  expect([Cell.is('Selectable'), TypeBase.is('Selectable')]).toEqual([true, false])
})

it('is picked by a name or a function, and by nothing when neither is given', () => {
  const checkers: (TypeChecker | null)[] = [
    'Block',
    'Text',
    (type: TypeBase) => type === cell,
    null,
  ]
  expect(checkers.map(checker => TypeBase.ensureFilter(checker)(cell))).toEqual([
    true,
    false,
    true,
    false,
  ])
})

it('reads its attributes once and shares the values of whatever is created without any', () => {
  expect(cell.attrs).toBe(cell.attrs)
  expect(cell.getPresetAttrValues()).toBe(cell.getPresetAttrValues())
  // The preset takes `default`, 1; the meaning of an absent value takes `empty_value`, 2.
  expect([cell.getPresetAttrValues(), cell.getDefaultAttrValues()]).toEqual([
    { span: 1 },
    { span: 2 },
  ])
  expect(cell.className).toBe('orli-o-doc-pm-table-cell')
})
