/**
 * An attribute that we add to the `wp:anchor` of boxes that we make for tables, and of some frames from OpenDocument texts:
 * they stay between the margins of the page. No file can have it, as names in XML hold no space.
 */
export const staysInText = 'stays in text'
