/**
 * What drawings of other formats say in `wp:positionH` and `wp:positionV` that keep a distance, in EMU, to the edge at which
 * they are aligned, or have less room there to be in the middle of. Tables say it in `w:jc`, in twips. No file can have such
 * a name: they end at a space.
 */
export const alignInset = 'align inset'
