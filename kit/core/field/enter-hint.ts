/** What the Enter key of a touch keyboard says and does: the values of "enterkeyhint". */
export const EnterHint = {
  Enter: 'enter',
  Done: 'done',
  Go: 'go',
  Next: 'next',
  Previous: 'previous',
  Search: 'search',
  Send: 'send',
} as const

export type EnterHint = (typeof EnterHint)[keyof typeof EnterHint]
