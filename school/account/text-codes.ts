import { randomInt } from 'node:crypto'
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'

const goodFor = 10 * 60_000
const tries = 5

interface TextCode {
  code: string
  until: number
  triesLeft: number
}

/** Codes by text message. Who knows one holds the number: each serves its own number, once, and not for long. */
export class TextCodes {
  readonly #sent = new Map<string, TextCode>()

  constructor(private readonly office: Office) {}

  send(telephone: string): void {
    if (!/^\d{7,11}$/.test(telephone)) refuse('请输入正确的手机号码')
    const code = String(randomInt(100_000, 1_000_000))
    this.#sent.set(telephone, { code, until: this.#now() + goodFor, triesLeft: tries })
    this.office.print(`短信 ${telephone}：验证码 ${code}，10分钟内有效`)
  }

  /** What the last message to a number said. */
  sentTo(telephone: string): string | undefined {
    return this.#sent.get(telephone)?.code
  }

  /** Refuses unless it is the number's own code. */
  redeem(telephone: string, code: string): void {
    const sent = this.#sent.get(telephone)
    if (!sent || sent.until < this.#now() || sent.triesLeft-- <= 0) refuse('验证码已失效，请重新获取')
    if (sent.code !== code) refuse('验证码错误')
    this.#sent.delete(telephone)
  }

  #now(): number {
    return this.office.now().getTime()
  }

  readonly operations: Operations = {
    'api-user/sendVerificationCode': ({ fields }) => this.send(fields.text('telephone')),
  }
}
