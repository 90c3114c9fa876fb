export interface Result {
  code: number
  output: string
  seconds: number
}

export const root: string
export function run(command: string, args: string[], options?: object): Promise<Result>
export function binary(name: string, file: string): string
export function step(text: string, work: () => Promise<Result>): Promise<void>
export function buildApp(): Promise<void>
