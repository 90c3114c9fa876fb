/** What goods cost: points, money in yuan, or both. An absent part counts as 0. */
export interface ShopPrice {
  redeemPoints?: number | null
  paymentAmount?: number | null
}

export interface FullPrice {
  redeemPoints: number
  paymentAmount: number
}

/** Sums of yuan go wrong at the third digit; whole fen don't. */
const fen = (amount?: number | string | null) => Math.round(Number(amount ?? 0) * 100) || 0

export function times({ redeemPoints, paymentAmount }: ShopPrice, count: number): FullPrice {
  return {
    redeemPoints: Number(redeemPoints ?? 0) * count,
    paymentAmount: (fen(paymentAmount) * count) / 100,
  }
}

export function sum(prices: readonly ShopPrice[]): FullPrice {
  return {
    redeemPoints: prices.reduce((all, { redeemPoints }) => all + Number(redeemPoints ?? 0), 0),
    paymentAmount: prices.reduce((all, { paymentAmount }) => all + fen(paymentAmount), 0) / 100,
  }
}

/** Without superfluous zeros: 2.5 for "2.50". */
export const money = (amount?: number | string | null) => fen(amount) / 100
