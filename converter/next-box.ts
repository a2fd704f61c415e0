/**
 * The name of the box in which a text goes on, as what opened a file of another format says it in `wps:txbx`. No file can
 * have such a name: they end at a space.
 */
export const nextBox = 'next box'
