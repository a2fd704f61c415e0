/**
 * What our own boxes say in `wp:anchor` that have to stand between the margins, as the tables do that are in them. No file
 * can have such a name: they end at a space.
 */
export const staysInText = 'stays in text'
