/*
 * Turns form controls into `v:shape` elements, each with an optional or fixed text box and an
 * `x:ClientData` that holds its kind, place and state. Sheet objects that pass `isControl` suit
 * `controlElement`, which splits their text into lines and runs with fonts of the workbook. A
 * `StoredControl` brings its own kind, colours and single font instead. Both ways share
 * `cellAnchor`.
 */
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { colorOf } from '../colors.ts'
import type { FontRecord } from '../font-record.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import type { Anchor } from './anchor.ts'
import { fontOfPiece, listLines, type ObjectText } from './object-text.ts'
import { objectKind, type SheetObject } from './sheet-object.ts'
import type { StoredControl } from './stored-control.ts'

/** The names that modern files have for controls, by their kind */
const controls: ReadonlyMap<number, string> = new Map([
  [objectKind.button, 'Button'],
  [objectKind.checkBox, 'Checkbox'],
  [objectKind.optionButton, 'Radio'],
  [objectKind.field, 'Edit'],
  [objectKind.label, 'Label'],
  [objectKind.spinButtons, 'Spin'],
  [objectKind.scrollBar, 'Scroll'],
  [objectKind.list, 'List'],
  [objectKind.groupBox, 'GBox'],
  [objectKind.dropDownList, 'Drop'],
])

/**
 * `controlElement` looks up the kind in the same map without a fallback, so an object that fails
 * this test may end up without an `ObjectType`.
 */
export const isControl = ({ kind, isOwn }: SheetObject): boolean => controls.has(kind) && !isOwn

/** A control as modern files have it, in their older kind of drawings. */
export function controlElement(
  { kind, isChecked, scroll }: SheetObject,
  anchor: Anchor,
  text: ObjectText | undefined,
  globals: WorkbookGlobals,
): XmlElement {
  // The checked state is written for every kind, as 0 where it isn't set, but the three scroll
  // values only where the object has `scroll`.
  return makeElement('v:shape', { filled: 'f' }, [
    text && makeElement('v:textbox', {}, writeLabel(text, globals)),
    makeElement('x:ClientData', { ObjectType: controls.get(kind) }, [
      cellAnchor(anchor),
      makeElement('x:Checked', {}, [isChecked ? '1' : '0']),
      ...(scroll
        ? [
            makeElement('x:Val', {}, [String(scroll.value)]),
            makeElement('x:Min', {}, [String(scroll.least)]),
            makeElement('x:Max', {}, [String(scroll.most)]),
            scroll.isLying ? makeElement('x:Horiz') : undefined,
          ]
        : []),
    ]),
  ])
}

/**
 * Size and colour go out just as the control holds them, while `labelElement` converts both.
 * Without a ground the shape is marked as not filled.
 */
export function storedControlElement(control: StoredControl, anchor: Anchor): XmlElement {
  const { kind, text, isChecked, ground, color, font } = control
  const words = font.isBold ? makeElement('b', {}, [text]) : text
  return makeElement('v:shape', { filled: ground ? 't' : 'f', fillcolor: ground }, [
    makeElement('v:textbox', {}, [
      makeElement('font', { face: font.name, size: font.size, color }, [words]),
    ]),
    makeElement('x:ClientData', { ObjectType: kind }, [
      cellAnchor(anchor),
      makeElement('x:Checked', {}, [isChecked ? '1' : '0']),
    ]),
  ])
}

function cellAnchor({ from, to }: Anchor): XmlElement {
  // Eight numbers, column before row and each followed by its offset in px: from column 1, 10.4
  // px, row 2, 3.6 px to column 3, 0 px, row 5, 8 px gives "1, 10, 2, 4, 3, 0, 5, 8".
  const places = [from, to].flatMap(({ col, x, row, y }) => [col, x, row, y])
  return makeElement('x:Anchor', {}, [places.map(Math.round).join(', ')])
}

function writeLabel(text: ObjectText, globals: WorkbookGlobals): XmlElement[] {
  // Breaks stand between lines, so three lines give two, and a line without pieces still keeps its
  // break.
  return listLines(text).flatMap((pieces, line) => [
    ...(line > 0 ? [makeElement('br')] : []),
    ...pieces.map(piece => labelElement(piece.text, fontOfPiece(piece, globals), globals)),
  ])
}

/**
 * A font of size 10 with colour number 2 gives size 200 and "#ff0000". Text without a font keeps
 * its words in a bare `font` element.
 */
function labelElement(
  text: string,
  font: FontRecord | undefined,
  globals: WorkbookGlobals,
): XmlElement {
  const words = font?.isBold ? makeElement('b', {}, [text]) : text
  if (!font) return makeElement('font', {}, [words])
  // The size is in twentieths of a point.
  const look = { face: font.name, size: font.size * 20, color: `#${colorOf(font.color, globals)}` }
  return makeElement('font', look, [words])
}
