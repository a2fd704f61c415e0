/**
 * An attribute that our readers of other formats add to `wp:positionH` and `wp:positionV`: by how many EMU the room in which a
 * drawing is aligned ends before its right or lower edge. On `w:jc` it says how far a table stands from its side, in twips. No
 * file can have it, as names in XML hold no space.
 */
export const alignInset = 'align inset'
