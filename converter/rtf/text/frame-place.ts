/** Where a paragraph stands that has a place of its own: the attributes of `w:framePr`. */
export type FramePlace = Readonly<Record<string, string | number>>

/**
 * The number behind the word; `changeParagraph` passes 0 where there is none.
 */
type Change = (value: number) => FramePlace

/**
 * The number is ignored: `posxc0` centres just as `posxc` does.
 */
const says =
  (name: string, text: string): Change =>
  () => ({ [name]: text })
/**
 * The number keeps its sign. `posx` and `posnegx` both write `w:x`, so the later one replaces the
 * earlier.
 */
const length =
  (name: string): Change =>
  value => ({ [name]: value })

/**
 * `absh` keeps its rule in the sign: `absh-300` gives a height of 300 that is exact, `absh300` one
 * of at least 300, and 0 counts as `atLeast` too.
 */
const changes: ReadonlyMap<string, Change> = new Map([
  ['phmrg', says('w:hAnchor', 'margin')],
  ['phpg', says('w:hAnchor', 'page')],
  ['phcol', says('w:hAnchor', 'text')],
  ['pvmrg', says('w:vAnchor', 'margin')],
  ['pvpg', says('w:vAnchor', 'page')],
  ['pvpara', says('w:vAnchor', 'text')],
  ['posx', length('w:x')],
  ['posnegx', length('w:x')],
  ['posxl', says('w:xAlign', 'left')],
  ['posxc', says('w:xAlign', 'center')],
  ['posxr', says('w:xAlign', 'right')],
  ['posxi', says('w:xAlign', 'inside')],
  ['posxo', says('w:xAlign', 'outside')],
  ['posy', length('w:y')],
  ['posnegy', length('w:y')],
  ['posyil', says('w:yAlign', 'inline')],
  ['posyt', says('w:yAlign', 'top')],
  ['posyc', says('w:yAlign', 'center')],
  ['posyb', says('w:yAlign', 'bottom')],
  ['posyin', says('w:yAlign', 'inside')],
  ['posyout', says('w:yAlign', 'outside')],
  ['absw', length('w:w')],
  ['absh', value => ({ 'w:h': Math.abs(value), 'w:hRule': value < 0 ? 'exact' : 'atLeast' })],
  ['dxfrtext', value => ({ 'w:hSpace': value, 'w:vSpace': value })],
  ['dfrmtxtx', length('w:hSpace')],
  ['dfrmtxty', length('w:vSpace')],
  ['nowrap', says('w:wrap', 'notBeside')],
  ['wraparound', says('w:wrap', 'around')],
  ['wraptight', says('w:wrap', 'tight')],
  ['wrapthrough', says('w:wrap', 'through')],
  ['dropcapli', length('w:lines')],
  ['dropcapt', value => ({ 'w:dropCap': value === 2 ? 'margin' : 'drop' })],
])

/** Undefined where the word says nothing of places. */
export function changePlace(
  place: FramePlace | undefined,
  word: string,
  value: number,
): FramePlace | undefined {
  // An unknown word must give undefined, not an unchanged place: `changeParagraph` goes on to the
  // borders only then.
  const change = changes.get(word)
  // A new object each time, as copies of a paragraph's format share the old one. Spreading an
  // undefined `place` is fine for the first word.
  return change && { ...place, ...change(value) }
}
