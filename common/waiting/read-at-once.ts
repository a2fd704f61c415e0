/**
 * Loads a text file of the viewer without a promise, for code that can't wait for one. Nothing else runs in the thread
 * until it is there, so it is for workers, and for what few files need.
 */
export function readAtOnce(url: string): string {
  try {
    return ask(url)
  } catch {
    // The network may have dropped it.
    return ask(url)
  }
}

function ask(url: string): string {
  const request = new XMLHttpRequest()
  request.open('GET', url, false)
  request.send()
  if (request.status !== 200) throw new Error(`${url} was answered with ${request.status}.`)
  return request.responseText
}
