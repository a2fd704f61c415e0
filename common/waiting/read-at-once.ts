/**
 * Gives a text of the viewer's own, for whoever is in the middle of something that can't wait: everything else stands still
 * until it is there. So it is for workers, and for what few files need.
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
