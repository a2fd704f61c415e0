import { ResolvedPos } from '../positions/resolved-pos.ts'
import type {
  MultiSelection,
  MultiSelectionClass,
  SelectionOptions,
  SelectionSource,
} from './multi-selection.ts'
import { NodeSelection } from './node-selection.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'

/** The selections that a kind makes of the sources. Where it gives positions, `select` makes selections of these. */
export function adaptSources(
  type: MultiSelectionClass,
  sources: readonly SelectionSource[],
  select: ($pos: ResolvedPos) => SingleSelection | undefined,
): SingleSelection[] {
  return sources
    .flatMap(source => type.adaptContent(source) ?? [])
    .map(adapted => (adapted instanceof ResolvedPos ? select(adapted) : adapted))
    .filter(selection => selection !== undefined)
}

/** What is selected at each of the positions; those where nothing can be are left out. */
export function selectEach<S extends SingleSelection>(
  positions: readonly ResolvedPos[],
  select: ($pos: ResolvedPos) => S | undefined,
): S[] {
  return positions.map(select).filter(selection => selection !== undefined)
}

export function selectNode($pos: ResolvedPos): NodeSelection | undefined {
  return NodeSelection.createResolved($pos, true)
}

export function selectTextAt($pos: ResolvedPos): TextSelection | undefined {
  return TextSelection.createResolved($pos, $pos, true)
}

/** For kinds of selections that hold text: each source becomes the text that is there. */
export function createAdaptedText(
  type: MultiSelectionClass,
  sources: readonly SelectionSource[],
  options?: SelectionOptions | null,
): MultiSelection | undefined {
  return type._createSelected(adaptSources(type, sources, selectTextAt), options)
}
