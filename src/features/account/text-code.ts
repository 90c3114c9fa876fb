import { api } from '@/common/api/api'
import { told } from '@/common/utils/answers'

export const telephoneNumber = /^\d{7,11}$/

/** Chinese keyboards also have digits as wide as a letter, which look the same to whoever types them. */
export const plainDigits = (typed: string) => typed.normalize('NFKC')

/** Has a code sent to a telephone. False when the service refused, which the user has then read. */
export async function sendTextCode(telephone: string): Promise<boolean> {
  const call = api.sendVerificationCode({
    data: { telephone },
    method: 'post',
    noToken: true,
    message: '获取中',
  })
  return Boolean(await told(call))
}
