/**
 * A set that takes no more room than its member while it has only one. Most cells have one reader; some
 * have hundreds of thousands, which must leave as quickly as they came.
 */
export type Few<Member extends object> = Member | Set<Member> | undefined

export function addMember<Member extends object>(
  few: Few<Member>,
  member: Member,
): Member | Set<Member> {
  if (few === undefined || few === member) return member
  return few instanceof Set ? few.add(member) : new Set([few, member])
}

export function removeMember<Member extends object>(few: Few<Member>, member: Member): Few<Member> {
  if (few instanceof Set) few.delete(member)
  return few === member ? undefined : few
}

/** Nobody may join during the visit: it would depend on the number of members whether they are visited. */
export function forEachMember<Member extends object>(
  few: Few<Member>,
  visit: (member: Member) => void,
): void {
  if (few instanceof Set) for (const member of few) visit(member)
  else if (few !== undefined) visit(few)
}

export function listMembers<Member extends object>(few: Few<Member>): Member[] {
  if (few === undefined) return []
  return few instanceof Set ? [...few] : [few]
}
