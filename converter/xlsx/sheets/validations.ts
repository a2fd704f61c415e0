import type { FeatureJson } from '#sheet/model/workbook/snapshot.ts'
import { readFlag } from '../../drawing/read-values.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { type Corner, cornerOf, readAreas } from '../area.ts'
import {
  firstCellOf,
  labelOf,
  type Operand,
  type RuleOperands,
  writeComparison,
} from './rule-operands.ts'

/** What cells may hold, by the ids of the rules. */
export function readValidations(
  root: XmlElement,
  operands: RuleOperands,
): Record<string, FeatureJson> {
  const rules = [
    ...childrenNamed(childElement(root, 's:dataValidations'), 's:dataValidation'),
    ...childrenNamed(childElement(root, 's:extLst'), 's:ext').flatMap(extension =>
      childrenNamed(childElement(extension, 'x14:dataValidations'), 'x14:dataValidation'),
    ),
  ]
  const found: Record<string, FeatureJson> = {}
  for (const [index, rule] of rules.entries()) {
    const id = `v${index + 1}`
    const json = readRule(rule, id, operands)
    if (json) found[id] = json
  }
  return found
}

function readRule(
  rule: XmlElement,
  validId: string,
  operands: RuleOperands,
): FeatureJson | undefined {
  const {
    sqref,
    showInputMessage,
    promptTitle = '',
    prompt = '',
    errorStyle,
    showErrorMessage,
    showDropDown,
  } = rule.attributes
  const extended = childElement(rule, 'xm:sqref')
  const areas = readAreas(extended ? ownText(extended) : sqref)
  const condition = areas.length ? readCondition(rule, cornerOf(areas), operands) : undefined
  if (!condition) return undefined
  const message = [promptTitle, prompt].filter(Boolean).join('\n')
  const showHelp = readFlag(showInputMessage) && message !== ''
  return {
    validId,
    ...condition,
    // Against its name, "showDropDown" says that the cell has no arrow.
    ...(readFlag(showDropDown) && { hidesArrow: true }),
    showHelp,
    message: showHelp ? message : '',
    reject: readFlag(showErrorMessage) && (errorStyle ?? 'stop') === 'stop',
    ranges: areas.map(area => labelOf(area)),
  }
}

function readCondition(
  rule: XmlElement,
  corner: Corner,
  operands: RuleOperands,
): FeatureJson | undefined {
  const { type, operator = 'between' } = rule.attributes
  const [text1, text2] = ['1', '2'].map(number => {
    const plain = childElement(rule, `s:formula${number}`)
    const extended = descendant(rule, `x14:formula${number}`, 'xm:f')
    const formula = plain ?? extended
    return formula && ownText(formula)
  })
  const f1 = operands.read(text1, corner, corner)
  const f2 = operands.read(text2, corner, corner)
  if (f1 === undefined) return undefined
  const bounds = { operator, f1, ...(f2 !== undefined && { f2 }) }
  switch (type) {
    case 'list':
      // Where the cells of the choices are gone there is nothing to choose, and any value will do.
      if (typeof f1 === 'string' && f1.includes('#REF!')) return { type: 'custom', f1: 'TRUE' }
      return typeof f1 === 'string' && !f1.startsWith('"')
        ? { type, operator: 'listRange', f1 }
        : { type, list: listItems(f1) }
    // The engine has one kind of rule for all numbers. A time is one, too: the share of the day that has passed.
    case 'whole':
    case 'decimal':
    case 'time':
      return { type: 'decimal', ...bounds }
    case 'date':
      return { type, ...bounds }
    case 'textLength':
      return {
        type: 'custom',
        f1: writeComparison(`LEN(${firstCellOf(corner)})`, operator, f1, f2),
      }
    case 'custom':
      return { type, f1 }
    default:
      return undefined
  }
}

/** The choices of a list as the engine has them: `"Yes,No"` → `Yes,No` */
function listItems(operand: Operand): string {
  return typeof operand === 'string' ? operand.slice(1, -1).replaceAll('""', '"') : String(operand)
}
