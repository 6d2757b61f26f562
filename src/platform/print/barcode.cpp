#include "platform/print/barcode.h"

#include <memory>
#include <zint.h>

namespace printing {

BarCode BarCode::ean13(const QString& digits)
{
    // Shorter codes would become an EAN-8 or an add-on symbol.
    return digits.size() == 12 || digits.size() == 13 ? encoded(BARCODE_EANX, digits) : BarCode();
}

BarCode BarCode::code39(const QString& text)
{
    return encoded(BARCODE_CODE39, text);
}

BarCode BarCode::encoded(int symbology, const QString& text)
{
    const std::unique_ptr<zint_symbol, decltype(&ZBarcode_Delete)> symbol(ZBarcode_Create(), ZBarcode_Delete);
    const QByteArray source = text.toUtf8();
    BarCode code;
    if (!symbol || source.isEmpty()) return code;
    symbol->symbology = symbology;
    if (ZBarcode_Encode(symbol.get(), reinterpret_cast<const unsigned char*>(source.data()),
                        int(source.size())) >= ZINT_ERROR)
        return code;

    code.width_ = symbol->width;
    const auto isBar = [&](int x) { return (symbol->encoded_data[0][x / 8] >> (x % 8)) & 1; };
    for (int x = 0; x < symbol->width; ++x) {
        if (!isBar(x)) continue;
        if (x > 0 && isBar(x - 1))
            ++code.bars_.last().width;
        else
            code.bars_.append({x, 1});
    }
    return code;
}

} // namespace printing
