/*
 * Answers the address calls of the user API from lists kept per user. Each handler passes
 * requireUser first and works only on the list of that user. Adding and updating both end with
 * keepOneDefault, which clears the flag on the user's other addresses.
 */
import { userApi, type ShippingAddress } from '@/serve/user'
import { requireUser } from '../accounts'
import { addresses, addressesOf, defaultAddressOf, findAddress, isComplete, readableAddress } from '../addresses'
import { answer, fail, nextId } from '../answer'

/**
 * Compares by object identity, so `chosen` must be the object stored in the list. With a copy, the
 * stored original would lose its flag too.
 */
function keepOneDefault(userId: number, chosen: ShippingAddress) {
  if (chosen.defaultFlag !== 1) return
  for (const address of addressesOf(userId)) if (address !== chosen) address.defaultFlag = 0
}

answer(userApi.getAddressList, (request) => addressesOf(requireUser(request).userId))
answer(userApi.getDefaultAddress, (request) => defaultAddressOf(requireUser(request).userId) ?? null)
answer(userApi.getAddressDetail, (request) => readableAddress(requireUser(request).userId, request.params.addressId))
answer(userApi.addAddress, (request) => {
  const { userId } = requireUser(request)
  const address = { ...request.data, addressId: nextId() }
  addressesOf(userId).push(address)
  keepOneDefault(userId, address)
  return address
})
answer(userApi.updateAddress, (request) => {
  const { userId } = requireUser(request)
  const { isResolve: _, ...changes } = request.data
  const address = findAddress(userId, changes.addressId)
  // Must come before Object.assign, so that an incomplete update leaves the stored address as it
  // was.
  if (!isComplete(changes)) fail(500, '请完善省市区信息')
  Object.assign(address, changes, { addressId: address.addressId })
  keepOneDefault(userId, address)
})
answer(userApi.deleteAddress, (request) => {
  const { userId } = requireUser(request)
  const address = findAddress(userId, request.params.addressId)
  addresses.set(
    userId,
    addressesOf(userId).filter((other) => other !== address),
  )
})
