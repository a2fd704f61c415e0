// What `is` can be asked of nodes and marks of old documents. No current schema has these kinds.
declare module '#office/model/schema/kinds.ts' {
  interface Kinds {
    readonly legacy:
      | 'LegacyBulletList'
      | 'LegacyCommentMark'
      | 'LegacyDeletionMark'
      | 'LegacyDiscussionMark'
      | 'LegacyDummyContainer'
      | 'LegacyDummyMark'
      | 'LegacyGraph'
      | 'LegacyHeading'
      | 'LegacyInsertionMark'
      | 'LegacyList'
      | 'LegacyListItem'
      | 'LegacyListType'
      | 'LegacyOrderedList'
      | 'LegacySuggestionMark'
      | 'OrliCommentable'
  }
}

export {}
