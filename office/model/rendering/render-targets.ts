import type { RenderTarget } from './render-spec.ts'

/** "major": the document itself as people see it; "minor": a copy of some of its content; "display": all that is shown. */
const targetGroups: Readonly<Record<string, readonly RenderTarget[]>> = {
  major: ['editor', 'viewer'],
  minor: ['general', 'clipboard'],
  display: ['editor', 'viewer', 'general'],
}

/** Whether the query names the target or a group that it belongs to. */
export function isTargetMatch(target: RenderTarget, query: string): boolean {
  const group = Object.hasOwn(targetGroups, query) ? targetGroups[query] : undefined
  return group ? group.includes(target) : target === query
}
