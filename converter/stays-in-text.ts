/**
 * An attribute that we add to the `wp:anchor` of boxes that we make for tables: the box stays between the margins of the
 * page. No file can have it, as names in XML hold no space.
 */
export const staysInText = 'stays in text'
