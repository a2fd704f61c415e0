/** An address with the letters that "%20" and the like stand for. One with a "%" that stands for itself stays as it is. */
export function withoutAddressEscapes(address: string): string {
  try {
    return decodeURIComponent(address)
  } catch {
    return address
  }
}
