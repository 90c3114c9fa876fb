/** @deprecated Pages wait while their user signs in again. */
export function useWritten<T extends object>(_read: () => T | undefined): T | undefined {
  return undefined
}
