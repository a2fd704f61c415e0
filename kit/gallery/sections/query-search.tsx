/*
 * Shows a search field for structured queries, once alone and once at the foot of a scrolling box.
 * The field gets its operators from findOperators, by category, and the kind of value from
 * findValueTypes, by operator. A search ends in show, which stores the parsed query as text, or a
 * remark if there is none.
 */
import { defineComponent } from 'vue'
import {
  type Block,
  type Category,
  type Operator,
  type QueryNode,
  vScrollbar as Scrollbar,
  vSemanticSearch as SemanticSearch,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

const word = (title: string, more: object = {}) => ({ title, value: title, ...more })

const categories = [
  word('status', { hint: { prompt: 'State' } }),
  word('name', { hint: { grouping: { by: 'person' } } }),
  word('team', { hint: { grouping: { by: 'person' } } }),
  word('due', { hint: { prompt: 'Date' } }),
]

/**
 * The keys have to equal the values of the categories, by which findOperators looks them up; a
 * category without an entry gets undefined.
 */
const operators = {
  status: [word('='), word('in')],
  name: [word('=', { autoPatch: '"|"' })],
  team: [word('='), word('in')],
  due: [word('before'), word('after')],
}

const values = {
  status: ['open', 'closed', 'waiting for answer'].map(title => word(title)),
  team: ['Design', 'Legal', 'Sales'].map(title => word(title)),
}

function findOperators({ value }: Category) {
  return operators[value as keyof typeof operators]
}

/**
 * With status, = gives the three states as a plain list, and in gives the type multiple with the
 * same states. The category name has no entry in values and ends up as 'string'.
 */
function findValueTypes({ value, relativeCategory }: Operator) {
  const category = relativeCategory.value
  // There are no listed values for due either, so it has to be caught before the lookup, or it
  // would count as a string.
  if (category === 'due') return { type: 'date', info: { dateFormat: 'Y-m-d' } }
  const validValues = values[category as keyof typeof values]
  if (!validValues) return 'string'
  return value === 'in' ? { type: 'multiple', info: { validValues } } : validValues
}

/** As a server would read it: and(=(status, open), =(name, Ada)) */
function write(node: QueryNode | undefined): string {
  // Ends the recursion: a missing node, or one without a block, gives an empty text.
  if (!node?.block) return ''
  const text = (block: Block) => block.pureText()
  if (!node.left) return text(node.block)
  // A node with a left side is an operator, written before its two operands; a leaf is its bare
  // text. An = over team and Legal thus gives =(team, Legal).
  return `${text(node.block)}(${write(node.left)}, ${write(node.right)})`
}

export const QuerySearchSection = defineComponent({
  name: 'QuerySearchSection',
  data: () => ({ result: '' }),
  render() {
    const show = (result: QueryNode | false) => {
      this.result = result ? write(result) : 'That makes no sense yet.'
    }
    // A function called twice, because one vnode can't be mounted in two places. Both fields
    // report into the same result.
    const search = () => (
      <SemanticSearch
        categories={categories}
        fetchOperators={findOperators}
        fetchValueTypes={findValueTypes}
        groupingInfo={{ person: { display: 'People' } }}
        placeholder="Search for tasks"
        validateMessage="A clause has a category, an operator and a value."
        {...{ onSearch: show }}
      />
    )
    return [
      specimen('Type "status open" and press Enter', [search(), <output>{this.result}</output>]),
      specimen(
        'At the foot of a narrow window',
        <div class="gallery-box gallery-foot">
          <Scrollbar>
            {{ default: () => [<div style="height: 200px">What is searched</div>, search()] }}
          </Scrollbar>
        </div>,
      ),
    ]
  },
})
