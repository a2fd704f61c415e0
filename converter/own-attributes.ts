/*
 * What other formats can say and modern files can't: our readers of these formats add it as attributes to the elements that they
 * write. No file can have them, as names in XML hold no space.
 */

/**
 * On `wp:positionH` and `wp:positionV`: by how many EMU the room in which a drawing is aligned ends before its right or lower
 * edge. On `w:jc`: how far a table stands from its side, in twips.
 */
export const alignInset = 'align inset'

/** On `a:spAutoFit`: the directions in which a box grows with its text. Its stored size is then the smallest that it has. */
export const growingSides = 'growing sides'

export type GrowingSides = 'down' | 'across' | 'both'

/** On `wps:txbx`: the name of the box in which the text goes on */
export const nextBox = 'next box'

/** On `wp:anchor`: the drawing stays at its place, even where it covers another one. */
export const mayOverlap = 'may overlap'

/**
 * On the `wp:anchor` of boxes that we make for tables, and of some frames from OpenDocument texts: they stay between the
 * margins of the page.
 */
export const staysInText = 'stays in text'

/** On `w:txbxContent`: the text of the box belongs to the text around it, whose lists go on in it. */
export const belongsToText = 'belongs to the text'

/** On `w:jc`: the last line is stretched like the others. */
export const stretchedEnd = 'stretched end'

/** On the `w:rPr` of a paragraph's end: the break before it is that end, so nothing of the paragraph stands below the break. */
export const endedByBreak = 'ended by break'

/** On `w:cols`: columns are filled one after the other, whatever follows. Word files can only say so of a whole text. */
export const unbalanced = 'unbalanced columns'
