/** What a dormitory is described by: both as typed. */
export interface DormitoryForm {
  number: string
  dormName: string
}

/** What the number of places begins with. */
export const none = '0'

/** As many as three digits can say. */
export const placesLength = 3

/** What the form still lacks, in words. */
export function missingIn({ number, dormName }: DormitoryForm): string | undefined {
  if (!(Number(number) > 0)) return '宿舍人数不能为0'
  if (!dormName.trim()) return '请填写宿舍名称'
}
